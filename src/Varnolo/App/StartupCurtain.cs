using Stagix;
using Varnolo.Ui.Navigation;

namespace Varnolo.App;

/// <summary>Hides all screens until the first visible ones are painted, so that they replace the loading screen in one step.</summary>
internal sealed class StartupCurtain : Stagelet
{
    /// <summary>
    /// The maximum wait, in seconds. After that, players see an incomplete screen rather than nothing. Only very slow machines need that long.
    /// </summary>
    private const float MaxWaitSeconds = 5;

    private readonly TaskCompletionSource _painted = new(TaskCreationOptions.RunContinuationsAsynchronously);
    private readonly Group _group = new() { Alpha = 0, Interactable = false };
    private View[] _views = [];
    private double _waitStartTime;

    /// <summary>Completes when all screens that are visible at first have been painted.</summary>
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
        var isPainting = Array.Exists(_views, static view => view.IsBeingPainted);
        var canWait = Stage.Clock.RealTime - _waitStartTime < MaxWaitSeconds;
        if (isPainting && canWait) return;
        _painted.TrySetResult();
    }
}
