using Varnolo.Core.Utilities;
using Varnolo.Match.Ai.Search;
using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai.Filters;

public static class MoveFilterType
{
    public const string LegacySkillDifficulty = "LegacySkillDifficulty";
    public const string Random = "Random";
    public const string RemoveAllMoves = "RemoveAllMoves";
}

/// <summary>The settings of one filter.</summary>
public interface IFilterConfig
{
    string FilterType { get; }
}

/// <summary>Removes moves from a list or reorders it.</summary>
internal interface IMoveFilter
{
    string Type { get; }
    IReadOnlyList<RankedMove> Apply(MoveFilterContext context);
}

/// <summary>The moves to choose from, best first, and the position before them.</summary>
internal sealed record MoveFilterContext(
    IReadOnlyList<RankedMove> Moves, MatchParameters MatchParameters, string? PlayerId, BoardStateData InitialBoardState)
{
    /// <summary>Whether this is one of the bot's first moves in the round.</summary>
    public bool IsOpening { get; init; }

    /// <summary>How many stones the bot leads by before its move.</summary>
    public int InitialScoreDelta => GetLead(InitialBoardState);

    /// <summary>How many stones the bot leads by after the move, including captures.</summary>
    public int GetLead(RankedMove move) =>
        GetLead(move.ResultingMatchData.TryGetLastBoardState(out var board) ? board : move.ResultingBoardState);

    private int GetLead(BoardStateData board) => BoardStateOperations.GetScoreDelta(board, MatchParameters, PlayerId);
}

public sealed class RandomConfig : IFilterConfig
{
    public string FilterType => MoveFilterType.Random;
    public int? Seed { get; set; }
}

/// <summary>Shuffles the moves.</summary>
internal sealed class RandomFilter(int? seed) : IMoveFilter
{
    private readonly System.Random? _random = seed is { } value ? new(value) : null;

    public string Type => MoveFilterType.Random;

    public IReadOnlyList<RankedMove> Apply(MoveFilterContext context) => [.. context.Moves.OrderBy(_ => _random?.Next() ?? ThreadSafeRandom.Next())];
}

/// <summary>Leaves no moves. The pipeline ignores such a result, so with only this filter, the bot plays its best move.</summary>
internal sealed class RemoveAllMovesFilter : IMoveFilter
{
    public string Type => MoveFilterType.RemoveAllMoves;

    public IReadOnlyList<RankedMove> Apply(MoveFilterContext context) => [];
}
