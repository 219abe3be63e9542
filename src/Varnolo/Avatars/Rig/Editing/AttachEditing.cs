using Stagix;

namespace Varnolo.Avatars.Rig;

// Only for avatar editors, which aren't part of this repository.
public sealed partial class Attach : BlendEndRecorder.AntiRecorder
{
    private const string HiddenMark = " (Hidden)";

    /// <summary>Whether this node is only a wrapper for its first child. See <see cref="DeHouse"/>.</summary>
    public bool Housing { get; init; }

    /// <summary>Removes this node if it's only a wrapper. Its first child then follows the target itself.</summary>
    public void DeHouse()
    {
        if (!Housing || Node.Children.FirstOrDefault() is not { } content) return;
        content.SetParent(Node.Parent);
        var attach = new Attach
        {
            Affect = Affect,
            ScaleOffset = ScaleOffset,
            Offset = Offset,
            HasTarget = HasTarget,
            Target = Target,
            TargetAvatarComponent = TargetAvatarComponent,
        };
        content.Add(attach);
        if (AttachedTo is { } followed) attach.AttachTo(followed);
        Node.DestroyNow();
    }

    /// <summary>Tells the editor not to record this node's pose, because the followed node determines it.</summary>
    public bool DoNotRecord() => true;

    // Marks bones that follow others, because users can't move them.
    private void MarkHidden(bool isHidden)
    {
        if (!isHidden) Node.Name = Node.Name.Replace(HiddenMark, "");
        else if (Node.GetAbove<BlendBones>() != null && !Node.Name.Contains(HiddenMark.Trim())) Node.Name += HiddenMark;
    }
}
