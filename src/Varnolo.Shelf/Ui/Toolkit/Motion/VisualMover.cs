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

    private Callback Begin(Stagenode? parent, Action<Mover> move)
    {
        var callback = new Callback();
        _callback = callback;
        var moving = mover;
        if (copy != null)
        {
            var position = mover.Node.WorldPosition;
            moving = Pooler.Instantiate<Mover>(copy, parent) ?? throw new InvalidOperationException("[VisualMover] The node to copy has no Mover component");
            moving.Node.WorldPosition = position;
            mover.Node.Active = false;
        }
        else moving.Node.SetParent(parent, keepWorldPlace: true);
        moving.AddMoveCompleteListener(this);
        move(moving);
        return callback;
    }
}
