using Stagix;
using Varnolo.Art;
using Varnolo.Boards;
using Varnolo.LegacyBoard.Displays;
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Sound;

namespace Varnolo.LegacyBoard.Scene;

/// <summary>What lies around the older board, and the way from a tap to a move.</summary>
internal sealed class BoardHud
{
    private readonly Board _board;
    private readonly Reactions _reactions = new();
    private readonly MatchHeader _header = new();
    private readonly TurnDisplay _turns = new();
    private readonly MoveHighlightDisplay _highlights;
    private readonly RoundsDisplay _rounds;
    private readonly PowerupDisplayManager _powerups;
    private readonly OpponentPowerupDisplayManager _opponentPowerups;
    private readonly Noise _refusal = new(BoardSounds.Refusal, .06f);
    private int _lastSide;

    public BoardHud(Board board, AnnouncerHUDManager announcer)
    {
        _board = board;
        (_highlights, _rounds, Hints, Points) = (new(board), new(board, announcer), new(board), new(board));
        (_powerups, _opponentPowerups) = (new(board), new(board));
        _powerups.OnSelected += ShowHighlights;
        board.OnGameStarted += Begin;
        board.Flow.OnPlayed += (_, _, _) => Hints.StopHints();
        board.Show.OnSlotTapped += Tap;
        board.Show.OnTurn += BeginTurn;
        board.Show.OnEnd += (_, _, _) => _turns.Hide();
    }

    public PlayerHintDisplay Hints { get; }

    public PointRankDisplay Points { get; }

    /// <summary>The target stands on it, so it lies behind the board.</summary>
    public Stagenode Header => field ??= _header.Build();

    public IEnumerable<Stagenode> Build() => [new("Hints") { Hints }, _turns.Build(), _rounds.Build(), Points.Build(), _opponentPowerups.Build(), _powerups.Build()];

    private bool IsOwnTurn => _board.Flow.IsTurn && _board.Flow.ActivePlayer == _board.Flow.Players[0];

    private void Begin(GameParameters parameters)
    {
        _lastSide = -1;
        _turns.Hide();
        _header.Introduce(_board.OpponentName, isPerson: parameters.Type != GameType.Saga);
    }

    private void BeginTurn(int side)
    {
        var players = _board.Flow.Players;
        var (isOwn, lead) = (side == players[0].Side, players[1].Score - players[0].Score);
        _turns.OnTurn(isOwn);
        if (_lastSide < 0) _reactions.Begin(lead);
        if (_lastSide != side) _header.React(_reactions.ChangeTurn(lead, !isOwn));
        _lastSide = side;
        if (!isOwn) return;
        _highlights.ShowPlayerTurn();
        Hints.StartHintCounter();
    }

    private void ShowHighlights()
    {
        if (_powerups.CurrentPowerup != null) Hints.StopHints();
        else if (IsOwnTurn) _highlights.ShowPlayerTurn();
    }

    private void Tap(int slot)
    {
        var (flow, powerup) = (_board.Flow, _powerups.Release());
        // Whatever sits where, the own pits lie below.
        if (IsOwnTurn && flow.SubmitMove(new(flow.Players[0].Id, slot, powerup))) return;
        if (powerup != null) _powerups.Select(powerup);
        else if (IsOwnTurn) _highlights.Invite();
        _board.Show.Skin.GetSlotAgent(slot).PlayRefusal();
        _refusal.Play();
    }
}
