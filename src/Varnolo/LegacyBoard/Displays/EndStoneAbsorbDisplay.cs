using Stagix;
using Varnolo.Boards.Stones;
using Varnolo.Boards.Stones.Actions;
using Varnolo.Match.Engine;
using Varnolo.Match.Older;

namespace Varnolo.LegacyBoard.Displays;

/// <summary>Lets the stones by which the player has won fly into the star bar, which counts them.</summary>
internal sealed class EndStoneAbsorbDisplay
{
    private const float PerAbsorbInterval = .06f, MaxAbsorbTime = .6f;

    private readonly Board _board;
    private readonly PointRankDisplay _points;
    private readonly StoneEntityAgentPool _stones;

    public EndStoneAbsorbDisplay(Board board, PointRankDisplay points, StoneEntityAgentPool stones)
    {
        _board = board;
        _points = points;
        _stones = stones;
        board.Show.OnEnd += Absorb;
    }

    private void Absorb(int winner, VictoryType type, bool isLast)
    {
        var players = _board.Flow.Players;
        if (!isLast || !_points.IsShowing || winner != players[0].Side) return;
        string[] surplus = [.. _board.Show.Skin.GetSlotAgent(BoardStateData.PlayerStore).GetAllStoneIds().TakeLast(players[0].Score - players[1].Score)];
        var interval = Math.Min(PerAbsorbInterval, MaxAbsorbTime / Math.Max(1, surplus.Length));
        for (var i = 0; i < surplus.Length; i++)
            _stones.GetAgent(surplus[i])?.SetAction(new StoneAbsorbAction(_points.Place / Canvas.PixelsPerUnit, i * interval));
    }
}
