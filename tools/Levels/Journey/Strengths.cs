using System.Globalization;

namespace Levels.Journey;

/// <summary>The settings that the benchmark has found for a level.</summary>
/// <param name="Depth">How far the opponent looks ahead.</param>
/// <param name="MinSkill">
/// How often the opponent finds the better moves, in percent. A value between this and <paramref name="MaxSkill"/> is drawn for every move.
/// </param>
/// <param name="PlayerStarts">How often the player begins, in percent, unless the level specifies it.</param>
/// <param name="Lead">The player's initial lead in stones. Negative if the opponent is ahead.</param>
/// <param name="Board">The index of the board in <see cref="Level.Boards"/>.</param>
/// <param name="Borrowed">For bosses, the index in <see cref="Itinerary.BorrowedBoards"/> of the boards for the first two rounds.</param>
public readonly record struct Strength(int Depth, int MinSkill, int MaxSkill, int PlayerStarts, int Lead = 0, int Board = 0, int Borrowed = 0)
{
    public static readonly Strength Usual = new(1, 60, 100, 60);
}

/// <summary>The settings with which levels are won as often as intended. The benchmark finds and writes them.</summary>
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
        "# Written by `bench -- levels --tune`. Columns: level, how far its opponent looks ahead, its lowest and highest skill, how often the player begins in percent, the player's lead, the board, and the boards that a boss borrows, unless they are the usual ones",
        .. strengths.OrderBy(static entry => entry.Key).Select(static entry =>
            $"{entry.Key,4} {entry.Value.Depth} {entry.Value.MinSkill,3} {entry.Value.MaxSkill,3} {entry.Value.PlayerStarts,3} {entry.Value.Lead,2} {entry.Value.Board,2}"
            + (entry.Value.Borrowed > 0 ? $" {entry.Value.Borrowed}" : "")),
    ]);
}
