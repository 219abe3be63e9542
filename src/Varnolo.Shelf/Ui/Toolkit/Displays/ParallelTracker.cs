/*
 * Converts a world position into a fraction of one host's rectangle and places the tracker at the
 * same fraction of the other's. SetUpParallelTracker stores the nodes, then Update repeats the
 * conversion until StopTracker or a lost target disables the component.
 */
using System.Numerics;
using Stagix;

namespace Varnolo.Ui.Toolkit.Displays;

/// <summary>Makes its node mirror the movement of a target in another area, like a marker on a minimap.</summary>
internal sealed class ParallelTracker : Stagelet
{
    private Stagenode? _target, _targetHost, _trackerHost;

    /// <summary>Makes a node follow a target.</summary>
    public static void SetUpParallelTracker(Stagenode target, Stagenode targetHost, Stagenode tracker, Stagenode trackerHost)
    {
        var parallel = tracker.Get<ParallelTracker>() ?? tracker.Add<ParallelTracker>();
        parallel._trackerHost = trackerHost;
        parallel.SetTarget(target, targetHost);
        // A reused component may have been disabled by StopTracker or by its own Update.
        parallel.Enabled = true;
    }

    public static void StopTracker(Stagenode tracker)
    {
        if (tracker.Get<ParallelTracker>() is { } parallel) parallel.Enabled = false;
    }

    /// <summary>Positions a node once, without following the target.</summary>
    public static void SetParallel(Vector2 worldPosition, Stagenode targetHost, Stagenode tracker, Stagenode trackerHost)
    {
        var from = targetHost.Rect;
        var to = trackerHost.Rect;
        // With XMin -100 and width 200, local x 50 gives .75; a tracker host from -20 to 20 then
        // yields 10. Sizes below 1 count as 1, which prevents division by zero.
        var relativePosition = (targetHost.ToLocal(worldPosition) - new Vector2(from.XMin, from.YMin)) / Vector2.Max(from.Size, Vector2.One);
        tracker.WorldPosition = trackerHost.ToWorld(new Vector2(to.XMin, to.YMin) + relativePosition * to.Size);
    }

    /// <summary>
    /// Doesn't enable a stopped tracker.
    /// </summary>
    public void SetTarget(Stagenode target, Stagenode targetHost)
    {
        _target = target;
        _targetHost = targetHost;
    }

    protected override void Update()
    {
        if (_target is not { IsDestroyed: false } || _targetHost == null || _trackerHost == null) Enabled = false;
        else SetParallel(_target.WorldPosition, _targetHost, Node, _trackerHost);
    }
}
