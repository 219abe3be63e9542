using Varnolo.Core.Utilities;
using Varnolo.Match.Ai.Search;

namespace Varnolo.Match.Ai.Filters;

/// <summary>How well a bot plays.</summary>
public sealed class LegacySkillFilterData : IFilterConfig
{
    /// <summary>
    /// The first moves of a round, in which chance decides among those that the skill leaves. Without them a match would
    /// repeat itself for as long as the player does.
    /// </summary>
    internal const int OpeningMoves = 2;

    public string FilterType => MoveFilterType.LegacySkillDifficulty;

    /// <summary>In percent: 100 plays the best move, 0 the worst.</summary>
    public float BaseDifficultyPercentile { get; set; } = 50;

    /// <summary>By how much a single move may be better than that: chance decides for each anew.</summary>
    public float DifficultySpread { get; set; }

    /// <summary>The stones that a boost must gain to be used. Which move follows it is a matter of skill, a boost isn't.</summary>
    public float BoostThreshold { get; set; } = 3;

    /// <summary>The bonus applies while the opponent leads by more than this.</summary>
    public float LossThreshold { get; set; } = -8;
    public float LossDifficultyBonus { get; set; } = 1;

    /// <summary>Whether boosts must gain that much.</summary>
    public bool ImprovedAIBoostFiltering { get; set; } = true;

    internal float LeastBoostGain => ImprovedAIBoostFiltering ? BoostThreshold : 0;

    /// <summary>
    /// Picks out of ranked moves: finds the one at the skill's place of the ranking and keeps all that leave the bot
    /// with the same lead.
    /// </summary>
    /// <param name="lead">By how many stones the bot leads before its move.</param>
    /// <param name="kept">Takes the places of the moves that stay, of which the answer is the number.</param>
    internal int Choose(ReadOnlySpan<MoveOutcome> moves, int lead, Span<int> kept)
    {
        var isAnySpecial = false;
        foreach (var move in moves) isAnySpecial |= move.Has(TurnEvents.CaptureOrExtraMove);
        var candidates = 0;
        for (var i = 0; i < moves.Length; i++)
            if (!isAnySpecial || i == 0 || moves[i].Has(TurnEvents.CaptureOrExtraMove | TurnEvents.ScoreVictory)) kept[candidates++] = i;

        var bonus = -lead > LossThreshold ? LossDifficultyBonus : 0;
        var today = DifficultySpread > 0 ? DifficultySpread * (float)ThreadSafeRandom.NextDouble() : 0;
        var percentile = Math.Clamp((BaseDifficultyPercentile + today + bonus) / 100, 0, 1);
        var target = moves[kept[(int)((1 - percentile) * (candidates - 1))]].Lead;

        var alike = 0;
        for (var i = 0; i < moves.Length; i++)
            if (moves[i].Lead == target) kept[alike++] = i;
        return alike;
    }
}

/// <summary>What a move has led to, captures and the like included.</summary>
internal readonly record struct MoveOutcome(int Lead, TurnEvents Events)
{
    public bool Has(TurnEvents events) => (Events & events) != 0;
}

/// <summary>Plays as well as the skill asks for.</summary>
public sealed class LegacySkillDifficultyFilter(LegacySkillFilterData skill) : IMoveFilter
{
    public string Type => MoveFilterType.LegacySkillDifficulty;

    public IReadOnlyList<RankedMove> Apply(MoveFilterContext context)
    {
        MoveOutcome[] outcomes = [.. context.Moves.Select(move => new MoveOutcome(context.GetLead(move), move.Events))];
        if (outcomes.Length == 0) return [];
        var kept = new int[outcomes.Length];
        var left = kept.Take(skill.Choose(outcomes, context.InitialScoreDelta, kept)).Select(place => context.Moves[place]);
        return context.IsOpening ? [.. left.OrderBy(static _ => ThreadSafeRandom.Next())] : [.. left];
    }
}
