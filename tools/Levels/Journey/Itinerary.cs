namespace Levels.Journey;

/// <summary>All levels in their order: those written by hand, and those that the recipe makes of them.</summary>
public static class Itinerary
{
    public static readonly Level[] Handmade = [.. FirstSteps.Levels, .. BorrowedBoosts.Levels, .. NewBoards.Levels, .. Pairs.Levels];

    public static IEnumerable<Level> All => [.. Handmade, .. Recipe.Levels];
}
