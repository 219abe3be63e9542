using Varnolo.Match.Older;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>Notices an opponent who has the turn and never moves, and writes down the board on which that happened.</summary>
internal sealed class AIFailure(BoardFlow board)
{
    private const float CheckInterval = .5f, Patience = 10;

    private float _counter, _waiting;
    private int _reportedState = -1;

    public void Update(float seconds)
    {
        _counter -= seconds;
        if (_counter > 0) return;
        _counter = CheckInterval;
        _waiting = board is { IsTurn: true, ActivePlayer.Controller: AIController } ? _waiting + CheckInterval : 0;
        if (_waiting < Patience + (board.Terms?.Ai.Timeout ?? 0) || _reportedState == board.State.StateUpdateCounter) return;
        _reportedState = board.State.StateUpdateCounter;
        Log.Error($"Logged AI Failure {Describe(board)}");
    }

    /// <summary>Version, turns, and for each player pits, store and powerups.</summary>
    public static string Describe(BoardFlow board) => $"1 {board.NumberOfTurns} {string.Join(' ', board.Players.Select(player =>
    {
        var (stones, first) = (board.State.ToCounts(), player.Side * BoardState.Side);
        return $"[{string.Join(',', stones[first..(first + BoardState.Pits)])}] {stones[first + BoardState.Pits]} [{string.Join(',', player.Hand?.Powerups ?? [])}]";
    }))}";
}
