using Varnolo.Core.Utilities;
using Varnolo.Match.Ai.Search;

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

    /// <summary>
    /// The percentage of moves on which the bot makes a mistake, to help the player: as many as its skill was lowered by. Choosing lower-ranked moves
    /// instead wouldn't always help, because a bot that dislikes captures ranks them low, and would capture more.
    /// </summary>
    private float MistakePercentage => TunedPercentile - BaseDifficultyPercentile;

    /// <summary>The maximum random bonus to the bot's skill. It differs for every move.</summary>
    public float DifficultySpread { get; set; }

    /// <summary>How many stones a boost must gain to be used. Skill affects which move follows it, but not the boost itself.</summary>
    public float BoostThreshold { get; set; } = 3;

    /// <summary><see cref="SufficientLead"/> with the opposite sign.</summary>
    public float LossThreshold { get; set; } = -8;

    /// <summary>The bot plays better until it leads by this many stones.</summary>
    private float SufficientLead => -LossThreshold;

    /// <summary>By how much the bot plays better until it has a <see cref="SufficientLead"/>. It's added to its skill, in per cent.</summary>
    public float LossDifficultyBonus { get; set; } = 1;

    /// <summary>Whether boosts must reach <see cref="BoostThreshold"/>.</summary>
    public bool ImprovedAIBoostFiltering { get; set; } = true;

    internal float MinBoostGain => ImprovedAIBoostFiltering ? BoostThreshold : 0;

    /// <summary>
    /// Finds the move at the skill's position in the ranking, and keeps all moves that leave the bot with the same lead. Moves that let the
    /// opponent win the round are only kept if there are no others.
    /// </summary>
    /// <param name="moves">All possible moves, best first.</param>
    /// <param name="lead">How many stones the bot leads by before its move.</param>
    /// <param name="keptIndices">A buffer for the indices of the moves that are kept. It must have room for all moves.</param>
    /// <returns>The number of moves that are kept.</returns>
    internal int Choose(ReadOnlySpan<MoveOutcome> moves, int lead, Span<int> keptIndices)
    {
        // A winning move is never overlooked.
        if (moves[0].Has(TurnEvents.Won))
        {
            keptIndices[0] = 0;
            return 1;
        }
        if (MistakePercentage > 0 && 100 * ThreadSafeRandom.NextDouble() < MistakePercentage)
        {
            keptIndices[0] = FindMistake(moves);
            return 1;
        }

        // Even in a lost round, the bot avoids moves that end it while there are others.
        var canPlayOn = false;
        foreach (var move in moves) canPlayOn |= !move.EndsRoundInDefeat;
        // Moves that leave the bot with the same lead count as equally good, so keep them together.
        var chosenLead = ChooseLead(moves, lead, canPlayOn);
        return KeepMovesWithLead(chosenLead, moves, canPlayOn, keptIndices);
    }

    /// <summary>
    /// Returns the lead after the move at the skill's position in the ranking. If there are captures or extra moves, only these and the best move
    /// are considered.
    /// </summary>
    private int ChooseLead(ReadOnlySpan<MoveOutcome> moves, int lead, bool canPlayOn)
    {
        var hasCaptureOrExtraMove = false;
        foreach (var move in moves) hasCaptureOrExtraMove |= IsAllowed(move, canPlayOn) && move.Has(TurnEvents.CaptureOrExtraMove);
        Span<int> candidateLeads = stackalloc int[moves.Length];
        var count = 0;
        foreach (var move in moves)
        {
            if (!IsAllowed(move, canPlayOn)) continue;
            // The moves are sorted from best to worst.
            var isBestMove = count == 0;
            var isConsidered = isBestMove || !hasCaptureOrExtraMove || move.Has(TurnEvents.CaptureOrExtraMove | TurnEvents.ScoreVictory);
            if (isConsidered) candidateLeads[count++] = move.Lead;
        }

        // Full skill chooses the first candidate, and no skill the last.
        var skill = GetSkill(lead);
        var index = (int)((1 - skill) * (count - 1));
        return candidateLeads[index];
    }

    /// <summary>Returns the skill for one move, from 0 to 1, including all bonuses.</summary>
    private float GetSkill(int lead)
    {
        var bonus = lead < SufficientLead ? LossDifficultyBonus : 0;
        var randomBonus = DifficultySpread > 0 ? DifficultySpread * (float)ThreadSafeRandom.NextDouble() : 0;
        var percentile = Math.Max(TunedPercentile, BaseDifficultyPercentile) + randomBonus + bonus;
        return Math.Clamp(percentile / 100, 0, 1);
    }

    /// <summary>Stores the indices of all moves that result in this lead, and returns their number. Leaves out unsafe moves if there are safe ones.</summary>
    private static int KeepMovesWithLead(int lead, ReadOnlySpan<MoveOutcome> moves, bool canPlayOn, Span<int> keptIndices)
    {
        var hasSafeMove = false;
        foreach (var move in moves) hasSafeMove |= HasLead(move) && !move.HandsOverRound;

        var count = 0;
        for (var i = 0; i < moves.Length; i++)
        {
            var isSafeEnough = !hasSafeMove || !moves[i].HandsOverRound;
            if (HasLead(moves[i]) && isSafeEnough) keptIndices[count++] = i;
        }
        return count;

        bool HasLead(MoveOutcome move) => IsAllowed(move, canPlayOn) && move.Lead == lead;
    }

    /// <summary>Leaves out moves that end the round in defeat, unless all of them do.</summary>
    /// <param name="canPlayOn">Whether there is a move that doesn't end the round in defeat.</param>
    private static bool IsAllowed(MoveOutcome move, bool canPlayOn) => !canPlayOn || !move.EndsRoundInDefeat;

    /// <summary>
    /// Returns the worst move: one without an extra move if possible, and of those the one that leaves the smallest lead. Of equally bad ones, it's the last.
    /// </summary>
    private static int FindMistake(ReadOnlySpan<MoveOutcome> moves)
    {
        var worst = 0;
        for (var i = 1; i < moves.Length; i++)
            if (!IsBetter(moves[i], moves[worst])) worst = i;
        return worst;

        static bool IsBetter(MoveOutcome move, MoveOutcome other)
        {
            var hasExtraMove = move.Has(TurnEvents.ExtraMove);
            if (hasExtraMove != other.Has(TurnEvents.ExtraMove)) return hasExtraMove;
            return move.Lead > other.Lead;
        }
    }
}

/// <summary>The result of a move, including captures and other rules.</summary>
/// <param name="HandsOverRound">Whether the opponent's reply can win the round. Only set in the opening, where moves are random; later
/// the ranking accounts for it.</param>
internal readonly record struct MoveOutcome(int Lead, TurnEvents Events, bool HandsOverRound = false)
{
    /// <summary>Whether the move ends the round and the bot loses. With equal stores it's a draw, and the round goes on.</summary>
    public bool EndsRoundInDefeat => Has(TurnEvents.Over) && !Has(TurnEvents.Won) && Lead != 0;

    public bool Has(TurnEvents events) => (Events & events) != 0;
}

/// <summary>Keeps the moves that match the bot's skill.</summary>
internal sealed class LegacySkillDifficultyFilter(LegacySkillFilterData skill) : IMoveFilter
{
    public string Type => MoveFilterType.LegacySkillDifficulty;

    public IReadOnlyList<RankedMove> Apply(MoveFilterContext context)
    {
        if (context.Moves.Count == 0) return [];
        MoveOutcome[] outcomes = [.. context.Moves.Select(move =>
            new MoveOutcome(context.GetLead(move), move.Events, HandsOverRound: context.IsOpening && move.HandsOverRound))];
        var keptIndices = new int[outcomes.Length];
        var keptCount = skill.Choose(outcomes, context.InitialScoreDelta, keptIndices);
        var keptMoves = keptIndices.Take(keptCount).Select(index => context.Moves[index]);
        if (context.IsOpening) keptMoves = keptMoves.OrderBy(static _ => ThreadSafeRandom.Next());
        return [.. keptMoves];
    }
}
