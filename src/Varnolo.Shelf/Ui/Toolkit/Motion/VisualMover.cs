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
        if (moved != mover) Pooler.Destroy(moved.Node);
        _callback?.Call();
    }

    private Callback Begin(Stagenode? parent, Action<Mover> startMove)
    {
        var callback = new Callback();
        _callback = callback;
        var moving = copy == null ? mover : CreateCopy(copy, parent);
        if (copy == null) mover.Node.SetParent(parent, keepWorldPlace: true);
        else mover.Node.Active = false;
        moving.AddMoveCompleteListener(this);
        startMove(moving);
        return callback;
    }

    private Mover CreateCopy(Stagemold mold, Stagenode? parent)
    {
        var position = mover.Node.WorldPosition;
        var created = Pooler.Instantiate<Mover>(mold, parent) ?? throw new InvalidOperationException("[VisualMover] The node to copy has no Mover component");
        created.Node.WorldPosition = position;
        return created;
    }
}
