using Stagix;
using Varnolo.Boards;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Ai;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Players.Profiles;

namespace Varnolo.LegacyBoard.Displays;

/// <summary>Suggests a pit to players who take long. Only the first opponents give such hints, after the delay in their table.</summary>
internal sealed partial class PlayerHintDisplay : StageletServiceReceiver
{
    private readonly Board _board;
    private HintMoveLevelConfig? _configData;
    private float _remaining;
    private SlotAgent? _hinted;

    [Injected] private partial IHintMoveConfigProvider Hints { get; }

    public PlayerHintDisplay(Board board)
    {
        _board = board;
        board.OnGameStarted += Begin;
    }

    public bool HintDisabled => _configData == null;

    /// <summary>Whether a tutorial is running. There are no hints then, because it points to the move itself.</summary>
    public Func<bool> HasActiveTutorial { get; set; } = static () => false;

    public void StartHintCounter()
    {
        StopHints();
        if (_configData is { } config && !HasActiveTutorial()) _remaining = config.Delay;
    }

    public void StopHints()
    {
        _remaining = 0;
        _hinted?.ResetYNWAStoneAnimations();
        _hinted?.ResetYNWAHints();
        _hinted = null;
    }

    public void ShowHint()
    {
        if (_hinted != null || _configData is not { } config) return;
        var show = _board.Show;
        var stones = _board.Flow.State.ToCounts();
        var pit = HintScore.GetBestMoveIndex([.. Enumerable.Range(0, stones.Length).Select(slot => stones[show.Turn(slot)])], config.Level);
        if (pit < 0) return;
        _hinted = show.Skin.GetSlotAgent(pit);
        _hinted.ShowYNWAHint();
        _hinted.ShowYNWAStoneHop();
    }

    protected override void Update()
    {
        if (_remaining > 0 && (_remaining -= Stage.Clock.Delta) <= 0) ShowHint();
    }

    private void Begin(GameParameters parameters)
    {
        _hinted = null;
        _remaining = 0;
        _configData = _board.Flow.Players[1].Controller.Profile is CharacterProfile opponent && parameters.Type == GameType.Saga
            ? Hints.GetLevel(opponent.Level)
            : null;
    }
}
