namespace Varnolo.Match.Engine;

/// <summary>A match with its complete history. Rounds, turns and moves are only ever added.</summary>
public sealed class MatchData(MatchParameters matchParameters)
{
    public MatchParameters MatchParameters { get; } = matchParameters;
    public List<RoundData> PlayedRounds { get; } = [];

    /// <summary>The parameters of the current round, or of the first one before it starts.</summary>
    public RoundParameters CurrentRoundParameters
    {
        get
        {
            var index = PlayedRounds is [.., var round] ? round.Index : 0;
            return MatchParameters.RoundParameters[index];
        }
    }

    /// <summary>Returns a copy for a search to play on. Boards and moves are immutable, so they are shared.</summary>
    public MatchData Clone()
    {
        var copy = new MatchData(MatchParameters.Clone());
        foreach (var round in PlayedRounds) copy.PlayedRounds.Add(round.Clone());
        return copy;
    }
}

/// <param name="index">0 for the first round.</param>
public sealed class RoundData(int index)
{
    public int Index { get; } = index;
    public List<TurnData> Turns { get; private init; } = [];

    internal RoundData Clone() => new(Index) { Turns = Turns.ConvertAll(static turn => turn.Clone()) };
}

/// <summary>All moves from the start of a player's turn until the opponent's turn.</summary>
/// <param name="turnPlayerId">The player whose turn it is.</param>
/// <param name="index">0 for the round's first turn.</param>
/// <param name="boardStateData">The board at the start of the turn.</param>
public sealed class TurnData(string? turnPlayerId, int index, BoardStateData boardStateData)
{
    public int Index { get; } = index;
    public BoardStateData BoardStateData { get; } = boardStateData;
    public string? TurnPlayerId { get; } = turnPlayerId;
    public List<ProcessedMove> Moves { get; private init; } = [];

    internal TurnData Clone() => new(TurnPlayerId, Index, BoardStateData) { Moves = [.. Moves] };
}
