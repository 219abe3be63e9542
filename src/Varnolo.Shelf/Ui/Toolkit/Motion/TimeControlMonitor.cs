using Stagix;

namespace Varnolo.Ui.Toolkit.Motion;

/// <summary>Lets what is added below its node keep the time of the <see cref="TimeControl"/> above it.</summary>
internal sealed class TimeControlMonitor : Stagelet
{
    protected override void OnChildrenChanged() => TimeControl.GetTimeControl(this)?.AppendTimeControlSubjects(Node);
}
