using Varnolo.Match.Ai.Search;

namespace Varnolo.Match.Ai.Filters;

/// <summary>How well a bot plays.</summary>
public sealed class LegacySkillFilterData : IFilterConfig
{
    public string FilterType => MoveFilterType.LegacySkillDifficulty;

    /// <summary>In percent: 100 plays the best move, 0 the worst.</summary>
    public float BaseDifficultyPercentile { get; set; } = 50;

    /// <summary>The stones that a boost must gain to be worth a thought.</summary>
    public float BoostThreshold { get; set; } = 3;

    /// <summary>The bonus applies while the opponent leads by more than this.</summary>
    public float LossThreshold { get; set; } = -8;
    public float LossDifficultyBonus { get; set; } = 1;

    /// <summary>Whether boosts must earn their place among the candidates.</summary>
    public bool ImprovedAIBoostFiltering { get; set; } = true;
}

/// <summary>
/// Plays as well as the skill asks for: it finds the move at that place of the ranking and keeps all that leave the
/// bot with the same lead.
/// </summary>
public sealed class LegacySkillDifficultyFilter(LegacySkillFilterData skill) : IMoveFilter
{
    private const float MinScoreDifferenceTolerance = .01f;

    public string Type => MoveFilterType.LegacySkillDifficulty;

    public IReadOnlyList<RankedMove> Apply(MoveFilterContext context)
    {
        var moves = context.Moves;
        var candidates = moves.Any(static move => move.HasCaptureOrExtraMove()) ? [.. moves.Where(IsCandidate)] : moves;
        if (candidates.Count == 0) return [];

        var bonus = -context.InitialScoreDelta > skill.LossThreshold ? skill.LossDifficultyBonus : 0;
        var percentile = Math.Clamp((skill.BaseDifficultyPercentile + bonus) / 100, 0, 1);
        var target = context.GetLead(candidates[(int)((1 - percentile) * (candidates.Count - 1))].ResultingBoardState);

        RankedMove[] alike = [.. moves.Where(move => Math.Abs(context.GetLead(move.ResultingBoardState) - target) <= MinScoreDifferenceTolerance)];
        RankedMove[] withoutBoost = [.. alike.Where(static move => !move.HasBoost())];
        return withoutBoost.Length > 0 ? withoutBoost : alike;

        bool IsCandidate(RankedMove move) => move.HasCaptureOrExtraMove() || move.IsOver() || move.HasBoost()
            && (!skill.ImprovedAIBoostFiltering || context.GetLead(move.ResultingBoardState) - context.InitialScoreDelta >= skill.BoostThreshold);
    }
}
