using Varnolo.Online.Cloud;

namespace Varnolo.Online.Kinnet;

/// <summary>The nodes in the cloud's tree where the community is stored.</summary>
internal sealed class FirebaseReference(ITreeStore tree)
{
    private const string RootKinnetPath = "kinnet";

    public TreeNode Reference { get; } = new(tree, CloudPath.Of(RootKinnetPath));

    /// <summary>Initial data for new houses. It is written by hand.</summary>
    public TreeNode Configurations => Reference.Child("configuration");

    /// <summary>The versions of the game that the community supports. They are written by hand.</summary>
    public TreeNode Versions => Reference.Child("versions");

    public TreeNode Users => Reference.Child("users");

    /// <summary>A copy of each user's public data.</summary>
    public TreeNode UserLookup => Reference.Child("userLookup");

    public TreeNode Houses => Reference.Child("houses");

    /// <summary>A copy of each house's public data, by the type of the house. Players search for houses here.</summary>
    public TreeNode HouseLookup => Reference.Child("houseLookup");
}
