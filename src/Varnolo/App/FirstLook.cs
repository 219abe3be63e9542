using Stagix;
using Varnolo.Ui.Navigation;

namespace Varnolo.App;

/// <summary>Keeps all screens from sight until those that come first are painted. So they take the place of the loading picture at once.</summary>
internal sealed class FirstLook : Stagelet
{
    /// <summary>Of a machine so slow the player sooner sees a part than nothing.</summary>
    private const float LongestWait = 5;

    private readonly TaskCompletionSource _painted = new(TaskCreationOptions.RunContinuationsAsynchronously);
    private readonly Group _group = new() { Alpha = 0, Interactable = false };
    private View[] _views = [];
    private double _since;

    /// <summary>Done when nothing is missing any more of what was asked for.</summary>
    public async Task Prepare()
    {
        _views = [.. Node.AllBelow<View>()];
        _since = Stage.Clock.RealTime;
        await _painted.Task;
    }

    public void Open()
    {
        _group.Alpha = 1;
        _group.Interactable = true;
        Destroy();
    }

    protected override void Awake() => Node.Add(_group);

    protected override void LateUpdate()
    {
        if (_views.Length == 0) return;
        if (Array.Exists(_views, static view => view.IsBeingPainted) && Stage.Clock.RealTime - _since < LongestWait) return;
        _painted.TrySetResult();
    }
}
