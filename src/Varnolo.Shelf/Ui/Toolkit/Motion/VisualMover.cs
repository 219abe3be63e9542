using System.Numerics;
using Stagix;
using Varnolo.Ui.Toolkit.Pools;

namespace Varnolo.Ui.Toolkit.Motion;

/// <summary>Moves a node to a target and calls back when it arrives. It supports only one move at a time.</summary>
/// <param name="copy">If set, a copy from the pool moves instead of the mover's own node, which is hidden.</param>
internal sealed class VisualMover(Mover mover, Stagemold? copy = null) : Mover.MoveComplete
{
    private Callback? _callback;

    public Callback MoveTo(Stagenode target) => Begin(target.Parent, moving => moving.MoveTo(target, TransformStateAffect.Location));

    public Callback MoveTo(Vector2 worldTarget, Stagenode targetParent)
    {
        var localTarget = targetParent.ToLocal(worldTarget);
        return Begin(targetParent, moving => moving.MoveToLocal(localTarget));
    }

    public void OnMoveComplete(Mover moved)
    {
        moved.RemoveMoverListener(this);
        var isCopy = moved != mover;
        if (isCopy) Pooler.Destroy(moved.Node);
        _callback?.Call();
    }

    private Callback Begin(Stagenode? parent, Action<Mover> startMove)
    {
        var callback = new Callback();
        _callback = callback;
        var movingNode = copy == null ? PrepareOriginal(parent) : ReplaceWithCopy(copy, parent);
        movingNode.AddMoveCompleteListener(this);
        startMove(movingNode);
        return callback;
    }

    private Mover PrepareOriginal(Stagenode? parent)
    {
        mover.Node.SetParent(parent, keepWorldPlace: true);
        return mover;
    }

    /// <summary>Hides the mover's own node, and puts a copy in its place.</summary>
    private Mover ReplaceWithCopy(Stagemold mold, Stagenode? parent)
    {
        var position = mover.Node.WorldPosition;
        var created = Pooler.Instantiate<Mover>(mold, parent) ?? throw new InvalidOperationException("[VisualMover] The node to copy has no Mover component");
        created.Node.WorldPosition = position;
        mover.Node.Active = false;
        return created;
    }
}
