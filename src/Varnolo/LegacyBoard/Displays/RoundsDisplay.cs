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
        board.Animator.OnRound += OnProceedToRound;
    }

    public Stagenode Build() => _panel;

    private void SetUp(GameParameters parameters) => _markers.SetUp(parameters.RoundBased.Enabled ? parameters.RoundBased.Rounds : 0);

    /// <param name="winner">The side that has won the round, or null when the round begins.</param>
    private void OnProceedToRound(int round, int? winner)
    {
        var players = _board.Flow.Players;
        if (winner != null) _markers.End(round, winner == players[0].Side);
        else if (_markers.Count > 0)
        {
            _markers.Begin(round);
            var standings = _board.Flow.Standings;
            _announcer.AnnounceRound(round, _board.OpponentName, standings.GetRoundScore(players[0]), standings.GetRoundScore(players[1]));
        }
    }
}
