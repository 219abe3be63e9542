using Varnolo.Art.Avatars;
using Varnolo.Match.Ai.Profiles;

namespace Levels.Journey;

/// <summary>
/// Who sits opposite in ordinary levels. Three people take turns in each ten and come back with the chapter that is theirs.
/// Each plays in one style for good, so that players come to know them.
/// </summary>
public static class Faces
{
    /// <summary>So far the first opponents keep to themselves.</summary>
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

    /// <summary>Neighbours on the map never look alike, nor do they play alike.</summary>
    public static string GetFace(int level) => Find(level).Id;

    public static string GetStyle(int level) => Find(level).Style;

    private static (string Id, string Style) Find(int level) => Companies[(level - 1) / LevelsOfACompany][(level - 1) % LevelsOfACompany % SizeOfACompany];

    /// <param name="homes">The chapter of each company. Where there are fewer, they begin again.</param>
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
