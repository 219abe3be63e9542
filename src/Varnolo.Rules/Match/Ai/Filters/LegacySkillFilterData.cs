using Varnolo.Core.Utilities;

namespace Varnolo.Match.Ai.Filters;

/// <summary>How well a bot plays.</summary>
public sealed record LegacySkillFilterData : IFilterConfig
{
    /// <summary>
    /// The number of moves at the start of a round that are chosen at random among those the skill allows. Without them,
    /// every match would be the same as long as the player repeats their moves.
    /// </summary>
    internal const int OpeningMoves = 2;

    public string FilterType => MoveFilterType.LegacySkillDifficulty;

    /// <summary>The skill in per cent: 100 plays the best move, 0 the worst. Lowered to help a player who keeps losing.</summary>
    public float BaseDifficultyPercentile { get; set; } = 50;

    /// <summary>The skill that the level was tuned for, in per cent, or 0 if the skill never changes.</summary>
    public float TunedPercentile { get; init; }

    /// <summary>The maximum random bonus to the skill, in per cent. It differs for every move.</summary>
    public float DifficultySpread { get; set; }

    /// <summary>How many stones a boost must gain to be used. Skill affects which move follows it, but not the boost itself.</summary>
    public float BoostThreshold { get; set; } = 3;

    /// <summary>
    /// The bot plays better while the opponent leads by more stones than this. With a negative number, it does so until its own lead is large enough.
    /// </summary>
    public float LossThreshold { get; set; } = -8;

    /// <summary>The bonus to the skill, in per cent, while <see cref="LossThreshold"/> is exceeded.</summary>
    public float LossDifficultyBonus { get; set; } = 1;

    /// <summary>Whether boosts must reach <see cref="BoostThreshold"/>.</summary>
    public bool ImprovedAIBoostFiltering { get; set; } = true;

    internal float MinBoostGain => ImprovedAIBoostFiltering ? BoostThreshold : 0;

    /// <summary>
    /// Decides whether the bot makes a mistake on this move, to help the player. The percentage of mistakes is as high as the skill was lowered by. Choosing
    /// lower-ranked moves instead wouldn't always help, because a bot that dislikes captures ranks them low, and would capture more.
    /// </summary>
    internal bool MakesMistake()
    {
        var mistakePercentage = TunedPercentile - BaseDifficultyPercentile;
        return mistakePercentage > 0 && 100 * ThreadSafeRandom.NextDouble() < mistakePercentage;
    }

    /// <summary>Returns the skill for one move, from 0 to 1, including all bonuses.</summary>
    /// <param name="lead">How many stones the bot leads by.</param>
    internal float GetSkill(int lead)
    {
        var opponentsLead = -lead;
        var lossBonus = opponentsLead > LossThreshold ? LossDifficultyBonus : 0;
        var randomBonus = DifficultySpread > 0 ? DifficultySpread * (float)ThreadSafeRandom.NextDouble() : 0;
        // Below the tuned skill, the bot makes mistakes instead of choosing lower-ranked moves.
        var percentile = Math.Max(TunedPercentile, BaseDifficultyPercentile) + randomBonus + lossBonus;
        return Math.Clamp(percentile / 100, 0, 1);
    }
}
