using Varnolo.Match.Engine;
using Varnolo.Match.Session;

namespace Varnolo.Tutorial;

/// <summary>Shows the steps of a lesson on the board.</summary>
public interface IInGameTutorialUIHandler
{
    void ShowTutorialOverlay();

    /// <summary>Hides the overlay within the same frame.</summary>
    /// <param name="isAnswered">Whether the player has done what was asked.</param>
    void HideTutorialOverlay(bool isAnswered);
    void UpdateTutorialDisplay(TutorialStep step);
    void ShowWrongInputFeedback();
}

/// <summary>Follows a lesson on the board. It shows each step when the player's turn has begun, and reports how the lesson ended.</summary>
public sealed class InGameTutorialSubsystem : IMoveListener
{
    private readonly TutorialService _tutorialService;
    private readonly IBoardGameService _boardGameService;
    private string _key = "";
    private Action<bool>? _ended;
    private TutorialStepManager? _steps;
    private bool _isPlayersTurn;

    public InGameTutorialSubsystem(TutorialService tutorialService, IBoardGameService boardGameService)
    {
        _tutorialService = tutorialService;
        _boardGameService = boardGameService;
        boardGameService.RegisterMoveListener(this);
    }

    public IInGameTutorialUIHandler? UIHandler { get; set; }

    public string MoveListenerType => MoveType.All;

    public bool IsBusy => false;

    public bool IsInGameTutorialActive => _ended != null;

    public TutorialStep? GetCurrentStep() => _steps?.CurrentStep;

    /// <summary>Prepares a lesson, which begins with the next match.</summary>
    /// <param name="ended">Called once, with whether the lesson was completed.</param>
    public void StartInGameTutorial(string tutorialKey, Action<bool> ended)
    {
        Reset();
        _key = tutorialKey;
        _ended = ended;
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
            case StartTurnMoveData turn: BeginTurn(turn.TurnPlayerId); break;
            case ContinueMoveData turn: BeginTurn(turn.TurnPlayerId); break;
            case ExtraMoveData turn: BeginTurn(turn.TurnPlayerId); break;
            case EndMatchMoveData: End(isLearnt: false); break;
        }
    }

    /// <summary>Drops the current lesson without calling its callback.</summary>
    public void Reset()
    {
        Follow(null);
        _ended = null;
    }

    private void Follow(TutorialStepManager? steps)
    {
        if (_steps != null)
        {
            _steps.OnStepCompleted -= OnTutorialStepCompleted;
            _steps.OnStepAdvanced -= OnTutorialStepAdvanced;
            _steps.OnTutorialCompleted -= OnTutorialCompleted;
            _steps.OnInputRefused -= OnInputRefused;
            UIHandler?.HideTutorialOverlay(isAnswered: false);
        }
        _steps = steps;
        _isPlayersTurn = false;
        if (_steps == null) return;
        _steps.OnStepCompleted += OnTutorialStepCompleted;
        _steps.OnStepAdvanced += OnTutorialStepAdvanced;
        _steps.OnTutorialCompleted += OnTutorialCompleted;
        _steps.OnInputRefused += OnInputRefused;
        UIHandler?.ShowTutorialOverlay();
    }

    private void BeginTurn(string? playerId)
    {
        if (_steps == null || _boardGameService.VarnoloCoreService?.LastGameMatchData is not { } match) return;
        _isPlayersTurn = false;
        if (playerId != match.MatchParameters.PlayerId)
        {
            UIHandler?.HideTutorialOverlay(isAnswered: false);
            return;
        }
        _steps.BeginTurn(match);

        // The lesson may have ended because no remaining step can be played.
        if (_steps?.CurrentStep is not { } step) return;
        _isPlayersTurn = true;
        UIHandler?.UpdateTutorialDisplay(step);
    }

    private void OnTutorialStepCompleted(TutorialStep step)
    {
        // After selecting a boost, the player's turn continues. After a move, the next step waits for the stones.
        _isPlayersTurn &= step.Highlight?.Type == HighlightType.Boost;
        UIHandler?.HideTutorialOverlay(isAnswered: step.Highlight != null);
        _tutorialService.TrackTutorialStepProgressWithFormat(_key, step.StepIndex);
    }

    private void OnTutorialStepAdvanced(TutorialStep step)
    {
        if (_isPlayersTurn) UIHandler?.UpdateTutorialDisplay(step);
    }

    private void OnInputRefused()
    {
        if (_isPlayersTurn) UIHandler?.ShowWrongInputFeedback();
    }

    private void OnTutorialCompleted()
    {
        Log.Info($"[InGameTutorialSubsystem] Tutorial completed: {_key}");
        End(isLearnt: true);
    }

    private void End(bool isLearnt)
    {
        var ended = _ended;
        Reset();
        ended?.Invoke(isLearnt);
    }
}
