using Varnolo.Match.Engine;
using Varnolo.Match.Session;

namespace Varnolo.Tutorial;

/// <summary>Shows the steps of a lesson on the board.</summary>
public interface IInGameTutorialUIHandler
{
    void ShowTutorialOverlay();

    /// <summary>Hides the overlay immediately.</summary>
    /// <param name="isCompleted">Whether the player has done what was asked.</param>
    void HideTutorialOverlay(bool isCompleted);
    void UpdateTutorialDisplay(TutorialStep step);
    void ShowWrongInputFeedback();
}

/// <summary>Runs a lesson on the board. It shows each step when the player's turn has begun, and reports how the lesson ended.</summary>
public sealed class InGameTutorialSubsystem : IMoveListener
{
    private readonly TutorialService _tutorialService;
    private readonly IBoardGameService _boardGameService;
    private string _tutorialKey = "";
    private Action<bool>? _onEnded;
    private TutorialStepManager? _stepManager;
    private bool _isWaitingForInput;

    public InGameTutorialSubsystem(TutorialService tutorialService, IBoardGameService boardGameService)
    {
        _tutorialService = tutorialService;
        _boardGameService = boardGameService;
        boardGameService.RegisterMoveListener(this);
    }

    public IInGameTutorialUIHandler? UIHandler { get; set; }

    public string MoveListenerType => MoveType.All;

    public bool IsBusy => false;

    public bool IsInGameTutorialActive => _onEnded != null;

    public TutorialStep? GetCurrentStep() => _stepManager?.CurrentStep;

    /// <summary>Prepares a lesson for the next match.</summary>
    /// <param name="onEnded">Called once, with true if the lesson was completed.</param>
    public void StartInGameTutorial(string tutorialKey, Action<bool> onEnded)
    {
        Reset();
        _tutorialKey = tutorialKey;
        _onEnded = onEnded;
        Log.Info($"[InGameTutorialSubsystem] Starting in-game tutorial for key: {tutorialKey}");
    }

    public void OnMove(ProcessedMove processedMove)
    {
        if (!IsInGameTutorialActive) return;
        switch (processedMove.MovePlayed.MoveData)
        {
            case StartMatchMoveData start:
                Follow(TutorialStepManager.For(start.MatchParameters));
                break;
            case IPlayerToMove next: BeginTurn(next.TurnPlayerId); break;
            case EndMatchMoveData: End(isLearnt: false); break;
        }
    }

    /// <summary>Drops the current lesson without calling its callback.</summary>
    public void Reset()
    {
        Follow(null);
        _onEnded = null;
    }

    private void Follow(TutorialStepManager? stepManager)
    {
        if (_stepManager != null)
        {
            _stepManager.OnStepCompleted -= OnTutorialStepCompleted;
            _stepManager.OnStepAdvanced -= OnTutorialStepAdvanced;
            _stepManager.OnTutorialCompleted -= OnTutorialCompleted;
            _stepManager.OnInputRefused -= OnInputRefused;
            UIHandler?.HideTutorialOverlay(isCompleted: false);
        }
        _stepManager = stepManager;
        _isWaitingForInput = false;
        if (_stepManager == null) return;
        _stepManager.OnStepCompleted += OnTutorialStepCompleted;
        _stepManager.OnStepAdvanced += OnTutorialStepAdvanced;
        _stepManager.OnTutorialCompleted += OnTutorialCompleted;
        _stepManager.OnInputRefused += OnInputRefused;
        UIHandler?.ShowTutorialOverlay();
    }

    private void BeginTurn(string? playerId)
    {
        if (_stepManager == null || _boardGameService.VarnoloCoreService?.LastGameMatchData is not { } match) return;
        _isWaitingForInput = false;
        if (playerId != match.MatchParameters.PlayerId)
        {
            UIHandler?.HideTutorialOverlay(isCompleted: false);
            return;
        }
        _stepManager.BeginTurn(match);
        // If none of the remaining steps can be played, this has ended the lesson and removed the manager.
        if (_stepManager?.CurrentStep is not { } step) return;
        _isWaitingForInput = true;
        UIHandler?.UpdateTutorialDisplay(step);
    }

    private void OnTutorialStepCompleted(TutorialStep step)
    {
        // After selecting a boost, the player's turn continues. After a move, the next step waits until the stones have landed.
        if (step.Highlight?.Type != HighlightType.Boost) _isWaitingForInput = false;
        var hasAskedForInput = step.Highlight != null;
        UIHandler?.HideTutorialOverlay(isCompleted: hasAskedForInput);
        _tutorialService.TrackTutorialStepProgressWithFormat(_tutorialKey, step.StepIndex);
    }

    private void OnTutorialStepAdvanced(TutorialStep step)
    {
        if (_isWaitingForInput) UIHandler?.UpdateTutorialDisplay(step);
    }

    private void OnInputRefused()
    {
        if (_isWaitingForInput) UIHandler?.ShowWrongInputFeedback();
    }

    private void OnTutorialCompleted()
    {
        Log.Info($"[InGameTutorialSubsystem] Tutorial completed: {_tutorialKey}");
        End(isLearnt: true);
    }

    private void End(bool isLearnt)
    {
        var onEnded = _onEnded;
        Reset();
        onEnded?.Invoke(isLearnt);
    }
}
