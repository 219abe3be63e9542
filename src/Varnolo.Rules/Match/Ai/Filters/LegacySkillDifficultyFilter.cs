using Varnolo.Core.Utilities;
using Varnolo.Match.Ai.Search;

namespace Varnolo.Match.Ai.Filters;

/// <summary>How well a bot plays.</summary>
public sealed record LegacySkillFilterData : IFilterConfig
{
    /// <summary>
    /// The first moves of a round, in which chance decides among those that the skill leaves. Without them a match would
    /// repeat itself for as long as the player does.
    /// </summary>
    internal const int OpeningMoves = 2;

    public string FilterType => MoveFilterType.LegacySkillDifficulty;

    /// <summary>In percent: 100 plays the best move, 0 the worst.</summary>
    public float BaseDifficultyPercentile { get; set; } = 50;

    /// <summary>
    /// The skill that a level was tuned for. Help for the player lowers the one above, and of so many moves in a hundred
    /// the bot makes a mistake. A lower place in its own ranking wouldn't do: who dislikes captures makes more of them there.
    /// </summary>
    public float TunedPercentile { get; init; }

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
    /// with the same lead. Those that hand over the round stay only if there are no others.
    /// </summary>
    /// <param name="lead">By how many stones the bot leads before its move.</param>
    /// <param name="kept">Takes the places of the moves that stay, of which the answer is the number.</param>
    internal int Choose(ReadOnlySpan<MoveOutcome> moves, int lead, Span<int> kept)
    {
        // Nobody overlooks the stone that wins.
        if (moves[0].Has(TurnEvents.Won))
        {
            kept[0] = 0;
            return 1;
        }
        if (TunedPercentile > BaseDifficultyPercentile && 100 * ThreadSafeRandom.NextDouble() < TunedPercentile - BaseDifficultyPercentile)
        {
            kept[0] = FindMistake(moves);
            return 1;
        }

        // Even a lost round is played on: nobody ends it who has another move.
        var canPlayOn = false;
        foreach (var move in moves) canPlayOn |= !move.EndsRoundInDefeat;
        var isAnySpecial = false;
        foreach (var move in moves) isAnySpecial |= IsOpen(move) && move.Has(TurnEvents.CaptureOrExtraMove);
        var candidates = 0;
        for (var i = 0; i < moves.Length; i++)
            if (IsOpen(moves[i]) && (!isAnySpecial || candidates == 0 || moves[i].Has(TurnEvents.CaptureOrExtraMove | TurnEvents.ScoreVictory)))
                kept[candidates++] = i;

        var bonus = -lead > LossThreshold ? LossDifficultyBonus : 0;
        var today = DifficultySpread > 0 ? DifficultySpread * (float)ThreadSafeRandom.NextDouble() : 0;
        var percentile = Math.Clamp((Math.Max(TunedPercentile, BaseDifficultyPercentile) + today + bonus) / 100, 0, 1);
        var target = moves[kept[(int)((1 - percentile) * (candidates - 1))]].Lead;

        var alike = 0;
        for (var i = 0; i < moves.Length; i++)
            if (IsOpen(moves[i]) && moves[i].Lead == target) kept[alike++] = i;
        var safe = 0;
        foreach (var place in kept[..alike])
            if (!moves[place].HandsOverRound) kept[safe++] = place;
        return safe > 0 ? safe : alike;

        bool IsOpen(MoveOutcome move) => !canPlayOn || !move.EndsRoundInDefeat;
    }

    /// <summary>The move that overlooks most: none follows it, and it brings home least.</summary>
    private static int FindMistake(ReadOnlySpan<MoveOutcome> moves)
    {
        var worst = 0;
        for (var i = 1; i < moves.Length; i++)
            if (GetWorth(moves[i]).CompareTo(GetWorth(moves[worst])) <= 0) worst = i;
        return worst;

        static (bool, int) GetWorth(MoveOutcome move) => (move.Has(TurnEvents.ExtraMove), move.Lead);
    }
}

/// <summary>What a move has led to, captures and the like included.</summary>
/// <param name="HandsOverRound">Whether the answer may win the round. Only asked for in the opening, where chance decides; later the ranking does.</param>
internal readonly record struct MoveOutcome(int Lead, TurnEvents Events, bool HandsOverRound = false)
{
    /// <summary>With equal stores it would be a draw, and the round would go on.</summary>
    public bool EndsRoundInDefeat => Has(TurnEvents.Over) && !Has(TurnEvents.Won) && Lead != 0;

    public bool Has(TurnEvents events) => (Events & events) != 0;
}

/// <summary>Plays as well as the skill asks for.</summary>
internal sealed class LegacySkillDifficultyFilter(LegacySkillFilterData skill) : IMoveFilter
{
    public string Type => MoveFilterType.LegacySkillDifficulty;

    public IReadOnlyList<RankedMove> Apply(MoveFilterContext context)
    {
        MoveOutcome[] outcomes = [.. context.Moves.Select(move =>
            new MoveOutcome(context.GetLead(move), move.Events, context.IsOpening && move.HandsOverRound))];
        if (outcomes.Length == 0) return [];
        var kept = new int[outcomes.Length];
        var left = kept.Take(skill.Choose(outcomes, context.InitialScoreDelta, kept)).Select(place => context.Moves[place]);
        return context.IsOpening ? [.. left.OrderBy(static _ => ThreadSafeRandom.Next())] : [.. left];
    }
}
