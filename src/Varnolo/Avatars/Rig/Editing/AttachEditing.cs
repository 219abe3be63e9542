using Stagix;

namespace Varnolo.Avatars.Rig;

// Only for avatar editors, which aren't part of this repository.
public sealed partial class Attach
{
    private const string HiddenMark = " (Hidden)";

    /// <summary>Whether this node only wraps its first child, which then moves with it.</summary>
    public bool Housing { get; init; }

    /// <summary>Removes this node if it's only a wrapper. Its first child then follows the target itself.</summary>
    public void DeHouse()
    {
        if (!Housing || Node.Children.FirstOrDefault() is not { } content) return;
        content.SetParent(Node.Parent);
        var attach = new Attach { Affect = Affect, Offset = Offset, ScaleOffset = ScaleOffset, HasTarget = HasTarget, TargetAddress = TargetAddress };
        content.Add(attach);
        if (AttachedTo is { } followed) attach.AttachTo(followed);
        Node.DestroyNow();
    }

    // Marks the names of bones that follow others, because users can't move them.
    private void UpdateNameForEditors()
    {
        if (AttachedTo == null) Node.Name = Node.Name.Replace(HiddenMark, "");
        else if (Node.GetAbove<BlendBones>() != null && !Node.Name.Contains(HiddenMark.Trim())) Node.Name += HiddenMark;
    }
}
