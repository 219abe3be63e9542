using Stagix;

namespace Varnolo.Ui.Toolkit.Motion;

/// <summary>Applies the <see cref="TimeControl"/> above it to everything that is added below its node.</summary>
internal sealed class TimeControlMonitor : Stagelet
{
    protected override void OnChildrenChanged() => TimeControl.GetTimeControl(this)?.ApplyScaleTo(Node);
}
