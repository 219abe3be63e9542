using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Economy.Ads;
using Varnolo.Match.Session;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results;

/// <summary>
/// One of the screens that are shown after a match. It appears step by step, and a tap skips the delays. Its buttons
/// ignore taps until everything has settled, because the player may still be tapping the board.
/// </summary>
internal abstract class ResultsView : Stagelet, IResultsView
{
    private enum State
    {
        /// <summary>Hidden by the curtain until everything has been painted.</summary>
        Painting,

        /// <summary>Appears step by step.</summary>
        Appearing,
        Complete,
    }

    private const float SettlingSeconds = .6f;

    private readonly Curtain _curtain = new();

    /// <summary>Catches the taps on the whole screen until the buttons can be pressed.</summary>
    private readonly Stagenode _cover;
    private InterstitialControl _interstitials = null!;
    private IFeaturesConfigProvider _features = null!;
    private ActionSequencer _sequence = new();
    private State _state;
    private double _appearTime;
    private bool _isLeaving, _showsAdvertOnLeaving = true;

    protected ResultsView() => _cover = Cover.Build(HurryUp);

    /// <summary>Whether the player has tapped to skip the delays between steps.</summary>
    protected bool IsHurried { get; private set; }

    /// <summary>Whether the buttons can be pressed.</summary>
    public bool IsSettled => _state != State.Painting && !_cover.Active;

    protected IFeaturesConfigProvider Features => _features;

    /// <summary>Builds the whole screen. Its node stays switched off until the screen is shown after a match.</summary>
    public Stagenode BuildScreen()
    {
        var node = new Stagenode(GetType().Name) { this, _curtain }.Fill();
        node.Active = false;
        node.Add(Build());
        node.Add(_cover);
        return node;
    }

    public virtual void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _interstitials);
        dependencyResolver.Inject(out _features);
    }

    /// <summary>Called once, when the menu is set up.</summary>
    public virtual void Init() { }

    public abstract bool ShouldShow(bool isWinner, GameType gameType);

    public void PopulateGameResults(ResultsData results)
    {
        _showsAdvertOnLeaving = _features.GetFeatureState("postRewardAdFlow");
        Play(() => Populate(results));
    }

    /// <param name="fill">Fills the screen and queues the steps of its animation.</param>
    internal void Play(Action fill)
    {
        _sequence = new();
        IsHurried = false;
        _state = State.Painting;
        _cover.Active = true;
        fill();
        AddStep(0, () => _state = State.Complete);
        // The curtain rises by itself when everything behind it has been painted.
        _curtain.Raised = Appear;
        _curtain.Lower();
    }

    public virtual void EnterState() => Node.Active = true;

    public virtual void ExitState() => Node.Active = false;

    /// <summary>Would end a transition early. Does nothing here, because results appear without one.</summary>
    public virtual void Interupt() { }

    public virtual void UpdateState()
    {
        if (_state == State.Painting) return;
        _sequence.Update();
        var isSettled = _state == State.Complete && Stage.Clock.Time - _appearTime >= SettlingSeconds;
        _cover.Active = !isSettled;
    }

    protected abstract IEnumerable<Stagenode> Build();

    /// <summary>Fills the screen and queues the steps of its animation.</summary>
    protected abstract void Populate(ResultsData results);

    /// <summary>Starts the first animation, once everything has been painted.</summary>
    protected abstract void Begin();

    /// <summary>Completes the animations that are playing.</summary>
    protected virtual void Hurry() { }

    /// <summary>Shows the advert for this kind of match, if one is due. Completes when the game may continue.</summary>
    protected virtual Task RunAdvert() => _interstitials.ShowAfterLevel();

    /// <summary>Adds a step that waits this many seconds after the previous one, unless the player hurries.</summary>
    protected void AddStep(float seconds, Action? action = null)
    {
        // The next results replace the field, but this step must keep measuring its own sequence.
        var sequence = _sequence;
        sequence.AddStep(() => IsHurried || sequence.StepElapsedTime >= seconds, action);
    }

    /// <summary>Adds a step that waits for a condition, even if the player hurries.</summary>
    protected void AddStep(Func<bool> condition, Action? action = null) => _sequence.AddStep(condition, action);

    /// <summary>Adds a short pause, so that a player who is still tapping doesn't press a button that has just appeared.</summary>
    protected void AddPause()
    {
        // As in AddStep, the field may have been replaced by the time the step runs.
        var sequence = _sequence;
        sequence.AddStep(() => sequence.StepElapsedTime >= SettlingSeconds);
    }

    /// <summary>Adds a step that shows an advert, unless one is shown when the player leaves.</summary>
    protected void AddAdvertStep()
    {
        if (_showsAdvertOnLeaving) return;
        Task advert = Task.CompletedTask;
        AddStep(0, () => advert = RunAdvert());
        AddStep(() => advert.IsCompleted);
    }

    /// <summary>Shows an advert if one is due, then continues the game. The player can continue even if the advert fails.</summary>
    protected void Leave(Action continueGame)
    {
        if (!_isLeaving) LeaveOnce(continueGame).LogFailure($"[{GetType().Name}] Could not leave the results");
    }

    private async Task LeaveOnce(Action continueGame)
    {
        _isLeaving = true;
        try
        {
            if (_showsAdvertOnLeaving) await RunAdvert();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[{GetType().Name}] The advert after the results failed");
        }
        _isLeaving = false;
        if (!IsDestroyed) continueGame();
    }

    private void HurryUp()
    {
        if (IsHurried || _state == State.Painting) return;
        IsHurried = true;
        Hurry();
    }

    private void Appear()
    {
        _state = State.Appearing;
        _appearTime = Stage.Clock.Time;
        Begin();
        _sequence.Reset();
    }
}
