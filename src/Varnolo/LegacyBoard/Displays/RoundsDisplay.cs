/*
 * Keeps a row of round markers in step with the board's events: the start of a game sets how many
 * there are, and the animator's round events then begin and end them one by one.
 */
using Stagix;
using Varnolo.Boards.Announcements;
using Varnolo.Match.Session.Games;

namespace Varnolo.LegacyBoard.Displays;

/// <summary>Shows a marker for each round of a game with several rounds, and announces the score between them.</summary>
internal sealed class RoundsDisplay
{
    private readonly Board _board;
    private readonly AnnouncerHUDManager _announcer;
    private readonly Stagenode _panel = new("Rounds", Rect.Around(0, 676, 320, 48)) { new HorizontalGroup { Spacing = 12 } };
    private readonly RoundMarkers _markers;

    public RoundsDisplay(Board board, AnnouncerHUDManager announcer)
    {
        _board = board;
        _announcer = announcer;
        _markers = new(RoundMarkerMold.Mold, _panel);
        _panel.Active = false;
        board.OnGameStarted += SetUp;
        board.Animator.OnRoundBegan += BeginRound;
        // Any winning side other than the player's, whatever its value, marks the round as not
        // won.
        board.Animator.OnRoundEnded += (round, winningSide) => _markers.End(round, isWon: winningSide == board.Animator.PlayerSide);
    }

    public Stagenode Build() => _panel;

    /// <summary>
    /// With rounds disabled the count is 0 whatever Rounds holds, and BeginRound relies on that to
    /// announce nothing.
    /// </summary>
    private void SetUp(GameParameters parameters) => _markers.SetUp(parameters.RoundBased.Enabled ? parameters.RoundBased.Rounds : 0);

    private void BeginRound(int round)
    {
        if (_markers.Count == 0) return;
        _markers.Begin(round);
        var flow = _board.Flow;
        // Both scores are read afresh as the animator begins the round.
        var playerWins = flow.Standings.GetRoundsWon(flow.LocalPlayer);
        var opponentWins = flow.Standings.GetRoundsWon(flow.Opponent);
        _announcer.AnnounceRound(round, _board.OpponentName, playerWins, opponentWins);
    }
}
