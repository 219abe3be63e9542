using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>A node whose children are masks. It tells every <see cref="MaskWaiter"/> below its parent whether it has any.</summary>
internal sealed class MaskSet : RigStagelet
{
    public void NotifyWaiters()
    {
        var hasMasks = Node.Children.Count > 0;
        var area = Node.Parent ?? Node;
        foreach (var waiter in area.AllBelow<MaskWaiter>().ToArray())
        {
            if (hasMasks) waiter.OnMasks();
            else waiter.OnNoMasks();
        }
    }

    protected override void OnCreated() => NotifyWaiters();

    protected override void OnChildrenChanged() => NotifyWaiters();
}

/// <summary>Applies the masks to all masked shapes below its node. Without masks, the shapes are fully visible.</summary>
internal sealed class MaskWaiter(MaskInteraction maskInteraction) : RigStagelet
{
    private bool _hasNewChildren;

    public MaskInteraction MaskInteraction { get; } = maskInteraction;
    public bool HasMasks { get; private set; }

    public void OnMasks()
    {
        HasMasks = true;
        ApplyInteraction(MaskInteraction);
    }

    public void OnNoMasks()
    {
        HasMasks = false;
        ApplyInteraction(MaskInteraction.None);
    }

    protected override void OnChildrenChanged() => _hasNewChildren = true;

    protected override void LateUpdate()
    {
        if (!_hasNewChildren) return;
        _hasNewChildren = false;
        if (HasMasks) OnMasks();
    }

    private void ApplyInteraction(MaskInteraction interaction)
    {
        foreach (var shape in Node.AllBelow<MaskedShape>()) shape.MaskInteraction = interaction;
        // Redraw the avatar, in case nothing else on it is moving.
        Node.GetAbove<AvatarControl>()?.DrawList.Move();
    }
}
