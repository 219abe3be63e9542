using System.Globalization;

namespace Levels.Journey;

/// <summary>How well an opponent plays: how far it looks, and how often it finds the better moves, in percent.</summary>
/// <param name="PlayerStarts">How many of a hundred matches the player begins, unless the level says it.</param>
public readonly record struct Strength(int Depth, int Least, int Most, int PlayerStarts);

/// <summary>The strengths at which the handmade levels are won as often as they shall be. The bench finds and writes them.</summary>
public static class Strengths
{
    public const string Path = "tools/Levels/Journey/Strengths.txt";

    public static Dictionary<int, Strength> Read() => File.ReadLines(Path).Where(static line => line is not ("" or ['#', ..]))
        .Select(static line => Array.ConvertAll(line.Split(' ', StringSplitOptions.RemoveEmptyEntries), static part => int.Parse(part, CultureInfo.InvariantCulture)))
        .ToDictionary(static parts => parts[0], static parts => new Strength(parts[1], parts[2], parts[3], parts[4]));

    public static void Write(IReadOnlyDictionary<int, Strength> strengths) => File.WriteAllLines(Path,
    [
        "# Found by `bench -- levels --tune`: level, how far its opponent looks, its least and its greatest skill, and how often the player begins, in percent",
        .. strengths.OrderBy(static entry => entry.Key).Select(static entry => $"{entry.Key,3} {entry.Value.Depth} {entry.Value.Least,3} {entry.Value.Most,3} {entry.Value.PlayerStarts,3}"),
    ]);
}
