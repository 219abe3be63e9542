using Varnolo.Art.Avatars;
using Varnolo.Match.Ai.Profiles;

namespace Levels.Journey;

/// <summary>
/// The opponents in ordinary levels. Three people take turns in each group of ten levels, and appear again in later chapters of the same kind. Each always
/// plays in the same style, so that players get to know them.
/// </summary>
public static class Faces
{
    /// <summary>The last level with the first cast. Later levels have only new opponents.</summary>
    private const int LastLevelOfFirstCast = 200;

    private const int OpponentsPerGroup = 3, LevelsPerGroup = 10;

    public static readonly string[] Styles = [BotProfileNames.LegacyBot, "chaserBot", "raiderBot", "carefulBot"];

    private static readonly (string Id, string Style)[][] Groups =
    [
        .. AssignGroups(
            Cast.Opponents, 1, LastLevelOfFirstCast,
            Chapter.Usual, Chapter.Usual, Chapter.Usual, Chapter.NoCaptures, Chapter.ShortTurns, Chapter.Sprint, Chapter.NoExtraMoves, Chapter.Masters),
        .. AssignGroups(Cast.Newcomers, LastLevelOfFirstCast + 1, Recipe.LastLevel, Chapter.All),
    ];

    /// <summary>Returns the opponent's face. Neighbours on the map have neither the same face nor the same style.</summary>
    public static string GetFace(int level) => Find(level).Id;

    public static string GetStyle(int level) => Find(level).Style;

    private static (string Id, string Style) Find(int level) => Groups[(level - 1) / LevelsPerGroup][(level - 1) % LevelsPerGroup % OpponentsPerGroup];

    /// <param name="chapters">The chapter of each group of opponents. They repeat if there are more groups than chapters.</param>
    private static IEnumerable<(string, string)[]> AssignGroups(Person[] cast, int first, int last, params Chapter[] chapters)
    {
        var groupsByChapter = cast.Select(static (person, index) => (person.Id, Styles[index % Styles.Length]))
            .Chunk(OpponentsPerGroup)
            .Select((group, index) => (Chapter: chapters[index % chapters.Length], Group: group))
            .GroupBy(static entry => entry.Chapter, static entry => entry.Group)
            .ToDictionary(static group => group.Key, static group => new Queue<(string, string)[]>(group));
        for (var level = first; level <= last; level += LevelsPerGroup)
        {
            var groups = groupsByChapter[Chapter.Of(level)];
            var group = groups.Dequeue();
            groups.Enqueue(group);
            yield return group;
        }
    }
}
