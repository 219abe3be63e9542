/*
 * Builds the displays around the board and keeps them in step with the game through events. The
 * constructor creates the displays and hands them to one another, and only then subscribes, so
 * that each handler finds its displays ready. A new game sets whether this is a duel, which the
 * header and the announcer need for the opponent's name. After that, each turn is compared with
 * the side that moved before it, which tells a round's first turn, an extra move and a change of
 * sides apart.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Boards;
using Varnolo.Boards.Stones;
using Varnolo.LegacyBoard.Displays;
using Varnolo.LegacyBoard.Flow;
using Varnolo.LegacyBoard.Tutorials;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;

namespace Varnolo.LegacyBoard.Scene;

/// <summary>Creates the displays around the older board, and updates them when a turn begins.</summary>
internal sealed class BoardHud
{
    private readonly Board _board;
    private readonly AnnouncerHUDManager _announcer;
    private readonly Reactions _reactions = new();
    private readonly MatchHeader _header = new();
    private readonly TurnDisplay _turns = new();
    private readonly IgnoredTurnsDisplay _ignoredTurns = new();
    private readonly MoveHighlightDisplay _highlights;
    private readonly PlayerHintDisplay _hints;
    private readonly PowerupDisplayManager _powerups;
    private bool _isDuel;

    /// <summary>The side that had the last turn, or null at the start of a round.</summary>
    private int? _lastSide;

    public BoardHud(Board board, AnnouncerHUDManager announcer, StoneEntityAgentPool stones)
    {
        _board = board;
        _announcer = announcer;
        _highlights = new(board);
        _powerups = new(board);
        var tutorials = new TutorialSet(board, _powerups);
        var points = new PointRankDisplay(board);
        ExtraStoneSacrificeDisplay.AddTo(board, stones);
        // The hints and the announcer share this check, so the tutorials must exist before either
        // receives it.
        Func<bool> hasActiveTutorial = tutorials.HasActiveTutorial;
        _hints = new(board) { HasActiveTutorial = hasActiveTutorial };
        announcer.HasActiveTutorial = hasActiveTutorial;
        var turnReminder = new BobTurnAppendage(board, tutorials, _turns);
        Displays =
        [
            new("Input") { new BoardInput(board, _powerups, _highlights), _hints, turnReminder },
            _turns.Build(),
            _ignoredTurns.Build(),
            new RoundsDisplay(board, announcer).Build(),
            points.Build(),
            new EndStoneAbsorbDisplay(board, points, stones).Build(),
            new OpponentPowerupDisplayManager(board).Build(),
            _powerups.Build(),
            tutorials.Build(),
        ];
        SubscribeToGame();
    }

    /// <summary>The header, which is drawn before the board because the board's target score overlaps it.</summary>
    public Stagenode Header => field ??= _header.Build();

    public IReadOnlyList<Stagenode> Displays { get; }

    private void SubscribeToGame()
    {
        _powerups.OnSelected += UpdateHighlights;
        _board.OnGameStarted += Begin;
        // Without this reset, a round opened by the side that moved last would pass for an extra
        // move and skip the round's introduction.
        _board.Animator.OnRoundBegan += _ => _lastSide = null;
        _board.Animator.OnTurn += BeginTurn;
        _board.Flow.OnPlayed += (_, _, _) => _hints.StopHints();
        _board.Animator.OnTimeOut += ShowIgnoredTurns;
        _board.Flow.OnRoundWon += winner =>
        {
            if (!winner.IsPlayerControlled) _header.React(Mood.Delighted);
        };
        _board.Animator.OnRoundEnded += (_, _) => _turns.Hide();
    }

    private void Begin(GameParameters parameters)
    {
        // Every type except Saga counts as a duel.
        _isDuel = parameters.Type != GameType.Saga;
        _highlights.IsDuel = _isDuel;
        _turns.Hide();
        _ignoredTurns.Node.Active = false;
        _header.Introduce(_board.OpponentName, _isDuel);
    }

    /// <summary>
    /// Runs for both sides, but highlights and hints start only on the player's turn. If side 0
    /// follows side 0, it is an extra move and the header doesn't react; if side 1 follows, it
    /// does.
    /// </summary>
    private void BeginTurn(int side)
    {
        var player = _board.Flow.LocalPlayer;
        var isPlayersTurn = side == player.Side;
        // Positive while the opponent is ahead: 12 against 9 gives 3.
        var opponentsLead = _board.Flow.Opponent.Score - player.Score;
        var isRoundStart = _lastSide == null;
        var isExtraMove = _lastSide == side;
        // Has to come after both comparisons, or every turn would look like an extra move.
        _lastSide = side;
        _turns.OnTurn(isPlayersTurn);
        if (isRoundStart)
        {
            _reactions.Begin(opponentsLead);
            if (!isPlayersTurn) _announcer.AnnounceStartingPlayer(Cast.GetDisplayName(_board.OpponentName, _isDuel));
        }
        // A round's first turn gets here too, since null equals neither side, so the reactions
        // have already begun with the same lead.
        if (!isExtraMove) _header.React(_reactions.ChangeTurn(opponentsLead, !isPlayersTurn));
        if (!isPlayersTurn) return;
        _highlights.ShowPlayerTurn();
        _hints.StartHintCounter();
    }

    private void ShowIgnoredTurns()
    {
        if (!_board.Flow.IsOwnTurn) return;
        var clock = _board.Flow.Clock;
        var isFirstTimeout = clock.IgnoredTurns == 0;
        _ignoredTurns.Node.Active = true;
        // The total is set once, before the first remaining count is shown; later timeouts only
        // lower that count.
        if (isFirstTimeout) _ignoredTurns.SetTurnsAmount(TurnClock.MaxIgnoredTurns);
        // The clock hasn't counted this timeout yet.
        _ignoredTurns.DisplayRemainingTurns(clock.IgnoredTurnsRemaining - 1);
    }

    /// <summary>
    /// Selecting a powerup stops the hints. Deselecting it brings the highlights back, but only
    /// during the player's own turn, and doesn't restart the hint counter.
    /// </summary>
    private void UpdateHighlights()
    {
        if (_powerups.CurrentPowerup != null) _hints.StopHints();
        else if (_board.Flow.IsOwnTurn) _highlights.ShowPlayerTurn();
    }
}
