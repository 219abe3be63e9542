namespace Levels.Journey;

/// <summary>All levels in their order: those written by hand, and those that the recipe makes of them.</summary>
public static class Itinerary
{
    public static readonly Level[] Handmade = [.. FirstSteps.Levels, .. BorrowedBoosts.Levels, .. NewBoards.Levels, .. Pairs.Levels];

    /// <summary>
    /// From which of the ten a boss may take the boards of its first two rounds. Its own target suits most boards, and the bench
    /// finds where it doesn't.
    /// </summary>
    public static readonly (int First, int Second)[] Borrowed = [(3, 6), (2, 5), (4, 7), (1, 8)];

    /// <summary>As they were written.</summary>
    public static readonly Level[] All = [.. Handmade.Select(Aim), .. Recipe.Levels.Select(Recipe.Reconsider)];

    /// <summary>As they are played.</summary>
    public static Level[] Tune(IReadOnlyDictionary<int, Strength> strengths) => [.. All.Select(level => Tune(level, strengths.GetValueOrDefault(level.Number, Strength.Usual), strengths))];

    /// <summary>A boss first plays on two boards that the player knows from the levels before.</summary>
    public static Level Tune(Level level, Strength strength, IReadOnlyDictionary<int, Strength> strengths)
    {
        var tuned = level.Tune(strength);
        if (!level.IsBoss || level.Number <= Level.LastFirstStep) return tuned;
        var (first, second) = Borrowed[strength.Borrowed];
        return tuned with { EarlierBoards = [GetBoard(first), GetBoard(second)] };

        (string, string?) GetBoard(int position)
        {
            var number = level.Number - 10 + position;
            var earlier = All[number - 1].Tune(strengths.GetValueOrDefault(number, Strength.Usual));
            return (earlier.Board, earlier.Theirs);
        }
    }

    /// <summary>
    /// Handmade boards name the target that they have by the usual rules. The bench may find that a shorter one plays better, or
    /// a board that differs in a few stones.
    /// </summary>
    private static Level Aim(Level level)
    {
        var stored = Math.Max(level.Stores.Own, level.Stores.Theirs);
        var lead = level.Chapter.GrowsWithLead ? stored : 0;
        var target = level.Chapter.FindTarget(level.Target, level.Stones) + lead;
        return level with
        {
            Target = target,
            Boards =
            [
                .. Recipe.Targets.Select(share => (level.Board, level.Theirs, stored + (target - stored) * share / 100)),
                .. Recipe.FindBoards(level.Number, level, level.Chapter).Select(board => board with { Target = board.Target + lead }),
            ],
        };
    }
}
