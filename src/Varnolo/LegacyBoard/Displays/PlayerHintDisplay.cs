using Stagix;
using Varnolo.Boards;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Ai;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Players.Profiles;

namespace Varnolo.LegacyBoard.Displays;

/// <summary>Suggests a pit to players who hesitate. Only levels against the first opponents have hints, each with its own delay.</summary>
internal sealed partial class PlayerHintDisplay : StageletServiceReceiver
{
    private readonly Board _board;
    private HintMoveLevelConfig? _configData;
    private float _secondsUntilHint;
    private SlotAgent? _hintedSlot;

    [Injected] private partial IHintMoveConfigProvider Hints { get; }

    public PlayerHintDisplay(Board board)
    {
        _board = board;
        board.OnGameStarted += Begin;
    }

    public bool HintDisabled => _configData == null;

    /// <summary>Whether a tutorial is running. There are no hints then, because the tutorial shows the player where to tap.</summary>
    public Func<bool> HasActiveTutorial { get; set; } = static () => false;

    public void StartHintCounter()
    {
        StopHints();
        if (_configData is { } config && !HasActiveTutorial()) _secondsUntilHint = config.Delay;
    }

    public void StopHints()
    {
        _secondsUntilHint = 0;
        _hintedSlot?.StopStones();
        _hintedSlot?.StopBlinking();
        _hintedSlot = null;
    }

    /// <summary>Makes the best pit blink and its stones hop.</summary>
    public void ShowHint()
    {
        if (_hintedSlot != null || _configData is not { } config) return;
        var animator = _board.Animator;
        var pit = HintScore.GetBestMoveIndex(animator.Rotate(_board.Flow.State.ToCounts()), config.Level);
        if (pit < 0) return;
        _hintedSlot = animator.Skin.GetSlotAgent(pit);
        _hintedSlot.StartBlinking();
        _hintedSlot.StartHopping();
    }

    protected override void Update()
    {
        if (_secondsUntilHint <= 0) return;
        _secondsUntilHint -= Stage.Clock.Delta;
        if (_secondsUntilHint <= 0) ShowHint();
    }

    private void Begin(GameParameters parameters)
    {
        _hintedSlot = null;
        _secondsUntilHint = 0;
        _configData = _board.Flow.Opponent.Controller.Profile is CharacterProfile opponent && parameters.Type == GameType.Saga
            ? Hints.GetLevel(opponent.Level)
            : null;
    }
}
