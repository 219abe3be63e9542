using Stagix;
using Varnolo.Players.Prizes;

namespace Varnolo.Match.Online.Ranks;

// The ladder has leagues (DuelRank), and each league has steps (SubRank). Players climb it with trophies.

/// <summary>One step within a league.</summary>
public sealed record SubRank
{
    public CombinedText Name { get; init; } = CombinedText.Empty;

    /// <summary>The minimum number of trophies for this step.</summary>
    public int MinTrophies { get; init; }
    public Color ContextColor { get; init; }

    /// <summary>Awarded for reaching this step or league.</summary>
    public List<Prize> RankUpPrizes { get; init; } = [];

    /// <summary>Awarded for each match won on this step or in this league.</summary>
    public List<Prize> PerMatchPrizes { get; init; } = [];
}

/// <summary>One league of the ladder.</summary>
public sealed record DuelRank
{
    public CombinedText Name { get; init; } = CombinedText.Empty;

    /// <summary>The steps of the league, from highest to lowest.</summary>
    public List<SubRank> Steps { get; init; } = [];
    public Color ContextColor { get; init; } = new(0, 0, 0);

    /// <inheritdoc cref="SubRank.RankUpPrizes"/>
    public List<Prize> RankUpPrizes { get; init; } = [];

    /// <inheritdoc cref="SubRank.PerMatchPrizes"/>
    public List<Prize> PerMatchPrizes { get; init; } = [];

    public SubRank LowestStep => Steps[^1];

    /// <summary>The minimum number of trophies for the league.</summary>
    public int MinTrophies => Steps.Min(static step => step.MinTrophies);

    /// <summary>The minimum number of trophies for the league's highest step.</summary>
    public int MinTrophiesOfHighestStep => Steps.Max(static step => step.MinTrophies);

    /// <summary>Returns the league's step for this number of trophies.</summary>
    public SubRank? GetSubRank(int trophies) => DuelRankList.FindClosest(Steps, static step => step.MinTrophies, trophies);

    /// <summary>Returns the step's index in <see cref="Steps"/>, or -1 if it isn't in this league.</summary>
    public int GetIndex(SubRank? step) => Steps.FindIndex(other => ReferenceEquals(other, step));
}

/// <summary>A league and one of its steps.</summary>
public readonly record struct DuelSubRank(DuelRank? DuelRank, SubRank? SubRank)
{
    public static readonly DuelSubRank Null = default;

    public int Index => DuelRank?.GetIndex(SubRank) ?? -1;

    /// <summary>Returns the prizes for reaching this step. The first step of a league also awards the prizes of the league.</summary>
    public List<Prize> GetRankUpPrizes()
    {
        if (DuelRank == null || SubRank == null) return [];
        var isFirstStep = ReferenceEquals(SubRank, DuelRank.LowestStep);
        return isFirstStep ? [.. SubRank.RankUpPrizes, .. DuelRank.RankUpPrizes] : [.. SubRank.RankUpPrizes];
    }
}

/// <summary>All leagues, from lowest to highest.</summary>
public sealed class DuelRankList(IEnumerable<DuelRank> leagues)
{
    public IReadOnlyList<DuelRank> Ranks { get; } = [.. leagues.OrderBy(static league => league.MinTrophies)];

    /// <summary>Returns the league for this number of trophies.</summary>
    public DuelRank? GetDuelRank(int trophies) => FindClosest(Ranks, static league => league.MinTrophies, trophies);

    /// <summary>Returns the league for this number of trophies, and the step within it.</summary>
    public DuelSubRank GetDuelSubRank(int trophies) =>
        GetDuelRank(trophies) is { } league ? new(league, league.GetSubRank(trophies)) : DuelSubRank.Null;

    /// <summary>Returns the step above this one, which may be the first of the next league. After the last step, returns <see cref="DuelSubRank.Null"/>.</summary>
    public DuelSubRank GetNextDuelSubRank(DuelSubRank step)
    {
        if (step.DuelRank is not { } league || step.Index < 0) return DuelSubRank.Null;
        // The highest step of a league comes first.
        var isHighestStep = step.Index == 0;
        if (!isHighestStep) return new(league, league.Steps[step.Index - 1]);
        return GetNextDuelRank(league) is { } nextLeague ? new(nextLeague, nextLeague.LowestStep) : DuelSubRank.Null;
    }

    public DuelRank? GetNextDuelRank(DuelRank? league) => GetNeighbour(league, offset: 1);

    public DuelRank? GetPreviousDuelRank(DuelRank? league) => GetNeighbour(league, offset: -1);

    /// <summary>Returns how far through a league this number of trophies is: 0 at its start, 1 at the start of the next one.</summary>
    public float GetRankRatio(DuelRank league, int trophies)
    {
        var start = league.MinTrophies;
        var end = GetNextDuelRank(league)?.MinTrophies ?? EstimateEnd(league);
        return end == start ? 0 : (float)(trophies - start) / (end - start);
    }

    /// <summary>Returns where the highest league would end if its last step were as long as the others. It has no real end.</summary>
    private static int EstimateEnd(DuelRank league)
    {
        var otherSteps = Math.Max(1, league.Steps.Count - 1);
        var lengthOfStep = (league.MinTrophiesOfHighestStep - league.MinTrophies) / otherSteps;
        return league.MinTrophiesOfHighestStep + lengthOfStep;
    }

    /// <summary>
    /// Returns the item with the largest key that isn't above the value, or the last item if all keys are above it. That doesn't happen with trophies, because
    /// the lowest league starts at 0.
    /// </summary>
    internal static T? FindClosest<T>(IReadOnlyList<T> list, Func<T, int> key, int value) where T : class =>
        list.Where(item => key(item) <= value).MaxBy(key) ?? list.LastOrDefault();

    private DuelRank? GetNeighbour(DuelRank? league, int offset)
    {
        var index = league == null ? -1 : Ranks.ToList().FindIndex(other => ReferenceEquals(other, league));
        return index < 0 ? null : Ranks.ElementAtOrDefault(index + offset);
    }
}
