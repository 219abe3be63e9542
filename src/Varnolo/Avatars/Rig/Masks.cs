using SkiaSharp;
using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Where masks let a shape show.</summary>
public enum MaskInteraction { None, VisibleInsideMask, VisibleOutsideMask }

/// <summary>An area by which shapes are cut.</summary>
public sealed class AvatarMask(SKPath area) : RigStagelet
{
    public SKPath Area { get; } = area;
}

/// <summary>Its children are masks. It tells those that wait beside it whether there are any.</summary>
public sealed class MaskSet : RigStagelet
{
    public void Tell()
    {
        foreach (var waiter in (Node.Parent ?? Node).AllBelow<MaskWaiter>().ToArray())
            if (Node.Children.Count > 0) waiter.OnMasks();
            else waiter.OnNoMasks();
    }

    protected override void OnCreated() => Tell();

    protected override void OnChildrenChanged() => Tell();
}

/// <summary>Has all shapes below it cut while there are masks.</summary>
public sealed class MaskWaiter(MaskInteraction maskInteraction) : RigStagelet
{
    private bool _hasNewChildren;

    public MaskInteraction MaskInteraction { get; } = maskInteraction;
    public bool HasMasks { get; private set; }

    public void OnMasks()
    {
        HasMasks = true;
        Cut(MaskInteraction);
    }

    public void OnNoMasks()
    {
        HasMasks = false;
        Cut(MaskInteraction.None);
    }

    protected override void OnChildrenChanged() => _hasNewChildren = true;

    protected override void LateUpdate()
    {
        if (!_hasNewChildren) return;
        _hasNewChildren = false;
        if (HasMasks) OnMasks();
    }

    private void Cut(MaskInteraction interaction)
    {
        foreach (var shape in Node.AllBelow<AvatarShape>()) shape.MaskInteraction = interaction;
    }
}

/// <summary>Fades the shape on its node by how far two others are apart in height.</summary>
public sealed class AlphaFader(Stagenode transform1, Stagenode transform2) : RigStagelet
{
    public float Multiplier { get; init; } = 1;
    public float Threshold { get; init; } = 1;
    public float Offset { get; init; }

    protected override void Update()
    {
        if (Node.Get<AvatarShape>() is not { } shape) return;
        var distance = Math.Abs(transform1.WorldPosition.Y - transform2.WorldPosition.Y + Offset);
        shape.Color = shape.Color with { A = Math.Clamp(Multiplier * (distance - Threshold / 10), 0, 1) };
    }
}
