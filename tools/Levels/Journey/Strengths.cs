using System.Globalization;

namespace Levels.Journey;

/// <summary>What the bench found for a level.</summary>
/// <param name="Depth">How far the opponent looks.</param>
/// <param name="Least">How often it finds the better moves, in percent; every move is drawn between this and the next.</param>
/// <param name="PlayerStarts">How many of a hundred matches the player begins, unless the level says it.</param>
/// <param name="Lead">The stones that the player has ahead; less than none are the opponent's.</param>
/// <param name="Board">Which of the level's boards it is played on.</param>
/// <param name="Borrowed">Of a boss: which boards of the levels before it begins with, one of <see cref="Itinerary.Borrowed"/>.</param>
public readonly record struct Strength(int Depth, int Least, int Most, int PlayerStarts, int Lead = 0, int Board = 0, int Borrowed = 0)
{
    public static readonly Strength Usual = new(1, 60, 100, 60);
}

/// <summary>The strengths at which the levels are won as often as they shall be. The bench finds and writes them.</summary>
public static class Strengths
{
    public const string Path = "tools/Levels/Journey/Strengths.txt";

    public static Dictionary<int, Strength> Read() => File.ReadLines(Path).Where(static line => line is not ("" or ['#', ..]))
        .Select(static line => Array.ConvertAll(line.Split(' ', StringSplitOptions.RemoveEmptyEntries), static part => int.Parse(part, CultureInfo.InvariantCulture)))
        .ToDictionary(
            static parts => parts[0],
            static parts => new Strength(parts[1], parts[2], parts[3], parts[4], parts[5], parts[6], parts.ElementAtOrDefault(7)));

    public static void Write(IReadOnlyDictionary<int, Strength> strengths) => File.WriteAllLines(Path,
    [
        "# Found by `bench -- levels --tune`: level, how far its opponent looks, its least and its greatest skill, how often the player begins, in percent, the player's lead, the board, and which ones a boss borrows, if not the usual ones",
        .. strengths.OrderBy(static entry => entry.Key).Select(static entry =>
            $"{entry.Key,4} {entry.Value.Depth} {entry.Value.Least,3} {entry.Value.Most,3} {entry.Value.PlayerStarts,3} {entry.Value.Lead,2} {entry.Value.Board,2}"
            + (entry.Value.Borrowed > 0 ? $" {entry.Value.Borrowed}" : "")),
    ]);
}
