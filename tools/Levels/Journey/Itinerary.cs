namespace Levels.Journey;

/// <summary>All levels in order: those written by hand, and those that the recipe derives from them.</summary>
public static class Itinerary
{
    public static readonly Level[] Handmade = [.. FirstSteps.Levels, .. BorrowedBoosts.Levels, .. NewBoards.Levels, .. Pairs.Levels];

    /// <summary>
    /// The pairs of levels whose boards a boss can use for its first two rounds, by their position in its group of ten. The benchmark chooses a pair that suits
    /// the boss's target.
    /// </summary>
    public static readonly (int First, int Second)[] BorrowedBoards = [(3, 6), (2, 5), (4, 7), (1, 8)];

    /// <summary>The levels as they were designed.</summary>
    public static readonly Level[] All = [.. Handmade.Select(AdaptToChapter), .. Recipe.Levels.Select(Recipe.ApplyLateException)];

    /// <summary>Returns all levels with the settings that the benchmark has found.</summary>
    public static Level[] Tune(IReadOnlyDictionary<int, Strength> strengths) =>
        [.. All.Select(level => Tune(level, strengths.GetValueOrDefault(level.Number, Strength.Usual), strengths))];

    /// <summary>Returns a level with the settings that the benchmark has found. A boss starts with two boards from earlier levels.</summary>
    public static Level Tune(Level level, Strength strength, IReadOnlyDictionary<int, Strength> strengths)
    {
        var tuned = level.Tune(strength);
        if (!level.IsBoss || level.Number <= Level.LastFirstStep) return tuned;
        var (first, second) = BorrowedBoards[strength.Borrowed];
        return tuned with { EarlierBoards = [GetBoard(first), GetBoard(second)] };

        (string, string?) GetBoard(int position)
        {
            var number = level.Number - 10 + position;
            var earlier = All[number - 1].Tune(strengths.GetValueOrDefault(number, Strength.Usual));
            return (earlier.Board, earlier.Theirs);
        }
    }

    /// <summary>
    /// Adapts a handmade level to its chapter, because its target is written for the usual rules. Also adds lower targets and slightly
    /// different boards, in case the benchmark finds that one of them plays better.
    /// </summary>
    private static Level AdaptToChapter(Level level)
    {
        var storedStones = Math.Max(level.Stores.Own, level.Stores.Theirs);
        var lead = level.Chapter.GrowsWithLead ? storedStones : 0;
        var target = level.Chapter.FindTarget(level.Target, level.Stones) + lead;
        return level with
        {
            Target = target,
            Boards =
            [
                .. Recipe.Targets.Select(share => (level.Board, level.Theirs, storedStones + (target - storedStones) * share / 100)),
                .. Recipe.FindBoards(level.Number, level, level.Chapter).Select(board => board with { Target = board.Target + lead }),
            ],
        };
    }
}
