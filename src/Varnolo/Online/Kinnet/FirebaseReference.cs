using Varnolo.Online.Cloud;

namespace Varnolo.Online.Kinnet;

/// <summary>The nodes in the cloud's tree where the community is stored.</summary>
internal sealed class FirebaseReference(ITreeStore tree)
{
    private const string RootKinnetPath = "kinnet";

    public TreeNode Reference { get; } = new(tree, CloudPath.Of(RootKinnetPath));

    public TreeNode Configurations => Reference.Child("configuration");

    public TreeNode Versions => Reference.Child("versions");

    public TreeNode Users => Reference.Child("users");

    public TreeNode UserLookup => Reference.Child("userLookup");

    public TreeNode Houses => Reference.Child("houses");

    public TreeNode HouseLookup => Reference.Child("houseLookup");
}
