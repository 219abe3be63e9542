using Varnolo.Core.Utilities;
using Varnolo.Match.Ai.Search;

namespace Varnolo.Match.Ai.Filters;

/// <summary>The result of a move, including captures and other rules.</summary>
/// <param name="Lead">How many stones the bot leads by after the move.</param>
/// <param name="HandsOverRound">Whether the opponent's reply can win the round. Only set in the opening, where moves are random; later
/// the ranking accounts for it.</param>
internal readonly record struct MoveOutcome(int Lead, TurnEvents Events, bool HandsOverRound = false)
{
    /// <summary>Whether the move ends the round and the bot loses. With equal stores it's a draw, and the round goes on.</summary>
    public bool EndsRoundInDefeat => Has(TurnEvents.Over) && !Has(TurnEvents.OwnVictory) && Lead != 0;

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
        var keptIndices = Choose(outcomes, context.InitialScoreDelta, buffer: new int[outcomes.Length]).ToArray();
        var keptMoves = keptIndices.Select(index => context.Moves[index]);
        if (context.IsOpening) keptMoves = keptMoves.OrderBy(static _ => ThreadSafeRandom.Next());
        return [.. keptMoves];
    }

    /// <summary>Finds the move at the skill's position in the ranking, and keeps all moves that leave the bot with the same lead.</summary>
    /// <param name="moves">All possible moves, best first.</param>
    /// <param name="lead">How many stones the bot leads by before its move.</param>
    /// <param name="buffer">Memory for the result, with room for all moves.</param>
    /// <returns>The indices of the moves that are kept.</returns>
    internal ReadOnlySpan<int> Choose(ReadOnlySpan<MoveOutcome> moves, int lead, Span<int> buffer)
    {
        // A winning move is never overlooked.
        if (moves[0].Has(TurnEvents.OwnVictory))
        {
            buffer[0] = 0;
            return buffer[..1];
        }
        if (skill.MakesMistake())
        {
            buffer[0] = FindMistake(moves);
            return buffer[..1];
        }

        var kept = buffer[..moves.Length];
        for (var i = 0; i < kept.Length; i++) kept[i] = i;
        // Even in a lost round, the bot avoids moves that end it.
        kept = Prefer(kept, moves, static move => !move.EndsRoundInDefeat);
        // Moves that leave the bot with the same lead count as equally good.
        var chosenLead = ChooseLead(kept, moves, skill.GetSkill(lead));
        kept = Prefer(kept, moves, move => move.Lead == chosenLead);
        return Prefer(kept, moves, static move => !move.HandsOverRound);
    }

    /// <summary>Keeps only the moves that fulfil the condition or, if none does, all of them.</summary>
    /// <param name="indices">The moves to choose from, as indices. They are overwritten.</param>
    private static Span<int> Prefer(Span<int> indices, ReadOnlySpan<MoveOutcome> moves, Predicate<MoveOutcome> condition)
    {
        var count = 0;
        foreach (var index in indices)
            if (condition(moves[index])) indices[count++] = index;
        return count > 0 ? indices[..count] : indices;
    }

    /// <summary>
    /// Returns the lead after the move at the skill's position in the ranking. If there are captures or extra moves, only these, the best move
    /// and moves that reach the target are considered.
    /// </summary>
    /// <param name="indices">The moves to choose from, as indices, best first.</param>
    private static int ChooseLead(ReadOnlySpan<int> indices, ReadOnlySpan<MoveOutcome> moves, float skill)
    {
        var hasCaptureOrExtraMove = false;
        foreach (var index in indices) hasCaptureOrExtraMove |= moves[index].Has(TurnEvents.CaptureOrExtraMove);

        Span<int> leads = stackalloc int[indices.Length];
        var count = 0;
        foreach (var index in indices)
        {
            var isBestMove = index == indices[0];
            var standsOut = isBestMove || moves[index].Has(TurnEvents.CaptureOrExtraMove | TurnEvents.ScoreVictory);
            if (standsOut || !hasCaptureOrExtraMove) leads[count++] = moves[index].Lead;
        }
        // Full skill chooses the first one, and no skill the last.
        var position = (int)((1 - skill) * (count - 1));
        return leads[position];
    }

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
