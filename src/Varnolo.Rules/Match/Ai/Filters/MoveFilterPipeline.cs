using Varnolo.Match.Ai.Search;
using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai.Filters;

/// <summary>Applies filters in order. A filter that throws or removes all moves is skipped.</summary>
internal sealed class MoveFilterPipeline
{
    // A bot without configured skill plays slightly better until it leads by 4 stones.
    private static readonly LegacySkillFilterData UnconfiguredSkill = new() { LossThreshold = -4, LossDifficultyBonus = 3 };

    private readonly List<IMoveFilter> _filters = [];

    public MoveFilterPipeline Add(IMoveFilter filter)
    {
        _filters.Add(filter);
        return this;
    }

    public IReadOnlyList<RankedMove> Apply(MoveFilterContext context)
    {
        foreach (var filter in _filters)
        {
            try
            {
                var remainingMoves = filter.Apply(context);
                if (remainingMoves.Count > 0) context = context with { Moves = remainingMoves };
                else Log.Warning($"[MoveFilterPipeline] Filter {filter.GetType().Name} removed all moves, keeping original moves");
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"[MoveFilterPipeline] Filter {filter.GetType().Name} threw exception: {exception.Message}. Skipping filter.");
            }
        }
        return context.Moves;
    }

    /// <summary>Creates a filter of this type, or returns null if the type is unknown.</summary>
    /// <param name="configs">The settings of all filters. If several have this type, the first ones are used.</param>
    public static IMoveFilter? CreateFilterFromString(string filterType, IReadOnlyList<IFilterConfig>? configs)
    {
        var config = configs?.FirstOrDefault(candidate => candidate.FilterType == filterType);
        switch (filterType)
        {
            case MoveFilterType.LegacySkillDifficulty:
                if (config is LegacySkillFilterData skill) return new LegacySkillDifficultyFilter(skill);
                Log.Error("[MoveFilterPipeline] No LegacySkillFilterData found. Using default values.");
                return new LegacySkillDifficultyFilter(UnconfiguredSkill);
            case MoveFilterType.Random:
                return new RandomFilter((config as RandomConfig)?.Seed);
            case MoveFilterType.RemoveAllMoves:
                return new RemoveAllMovesFilter();
            default:
                Log.Error($"[MoveFilterPipeline] Unknown or unsupported filter type: '{filterType}'");
                return null;
        }
    }
}

/// <summary>Selects the first move that the configured filters leave.</summary>
internal static class FilteredMoveSelector
{
    public static Move? SelectMove(MoveFilterContext context, IReadOnlyList<IFilterConfig>? configs)
    {
        if (context.Moves.Count == 0)
        {
            Log.Error("[FilteredMoveSelector] No ranked moves provided");
            return null;
        }
        if (configs is not { Count: > 0 }) Log.Warning("[FilteredMoveSelector] No filter configs provided, using best ranked move");

        var pipeline = new MoveFilterPipeline();
        foreach (var config in configs ?? [])
        {
            var filter = MoveFilterPipeline.CreateFilterFromString(config.FilterType, configs);
            if (filter != null) pipeline.Add(filter);
        }
        // The pipeline skips filters that would remove all moves, so there is always a first one.
        var remainingMoves = pipeline.Apply(context);
        return remainingMoves[0].Move;
    }
}
