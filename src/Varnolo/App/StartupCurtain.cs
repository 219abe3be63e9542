using Stagix;
using Varnolo.Ui.Navigation;

namespace Varnolo.App;

/// <summary>Hides all screens until the first ones to be seen are painted, so that they replace the loading picture in one step.</summary>
internal sealed class StartupCurtain : Stagelet
{
    /// <summary>After this time, players see an incomplete screen rather than nothing. Only very slow machines need that long.</summary>
    private const float MaxWaitSeconds = 5;

    private readonly TaskCompletionSource _painted = new(TaskCreationOptions.RunContinuationsAsynchronously);
    private readonly Group _group = new() { Alpha = 0, Interactable = false };
    private View[] _views = [];
    private double _waitStartTime;

    /// <summary>Completes when everything that is shown first has been painted.</summary>
    public async Task Prepare()
    {
        _views = [.. Node.AllBelow<View>()];
        _waitStartTime = Stage.Clock.RealTime;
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
        if (Array.Exists(_views, static view => view.IsBeingPainted) && Stage.Clock.RealTime - _waitStartTime < MaxWaitSeconds) return;
        _painted.TrySetResult();
    }
}
