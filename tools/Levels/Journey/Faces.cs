using Varnolo.Art.Avatars;
using Varnolo.Match.Ai.Profiles;

namespace Levels.Journey;

/// <summary>
/// The opponents in ordinary levels. Three people take turns in each group of ten levels, and they return with the same kind of chapter.
/// Each always plays in the same style, so that players get to know them.
/// </summary>
public static class Faces
{
    /// <summary>The last level with the first cast. After it, there are only new opponents.</summary>
    private const int LastAmongFriends = 200;

    private const int SizeOfACompany = 3, LevelsOfACompany = 10;

    public static readonly string[] Styles = [BotProfileNames.LegacyBot, "chaserBot", "raiderBot", "carefulBot"];

    private static readonly (string Id, string Style)[][] Companies =
    [
        .. Seat(
            Cast.Opponents, 1, LastAmongFriends,
            Chapter.Usual, Chapter.Usual, Chapter.Usual, Chapter.NoCaptures, Chapter.ShortTurns, Chapter.Sprint, Chapter.NoExtraMoves, Chapter.Masters),
        .. Seat(Cast.Newcomers, LastAmongFriends + 1, Recipe.LastLevel, Chapter.All),
    ];

    /// <summary>Returns the opponent's face. Neighbours on the map have neither the same face nor the same style.</summary>
    public static string GetFace(int level) => Find(level).Id;

    public static string GetStyle(int level) => Find(level).Style;

    private static (string Id, string Style) Find(int level) => Companies[(level - 1) / LevelsOfACompany][(level - 1) % LevelsOfACompany % SizeOfACompany];

    /// <param name="homes">The chapter of each group of opponents. They repeat if there are more groups than chapters.</param>
    private static IEnumerable<(string, string)[]> Seat(Person[] cast, int first, int last, params Chapter[] homes)
    {
        var waiting = cast.Select(static (person, index) => (person.Id, Styles[index % Styles.Length]))
            .Chunk(SizeOfACompany)
            .Select((company, index) => (Home: homes[index % homes.Length], Company: company))
            .GroupBy(static entry => entry.Home, static entry => entry.Company)
            .ToDictionary(static group => group.Key, static group => new Queue<(string, string)[]>(group));
        for (var level = first; level <= last; level += LevelsOfACompany)
        {
            var companies = waiting[Chapter.Of(level)];
            var company = companies.Dequeue();
            companies.Enqueue(company);
            yield return company;
        }
    }
}
