using System.Text.RegularExpressions;

namespace Varnolo.Online.Realtime;

/// <summary>
/// Shortens a set of field names, because every stored record repeats them. Each pattern keeps more letters of a name than the
/// previous one. Names that still collide are tried with the next pattern. The last pattern keeps the whole name.
/// </summary>
internal static partial class ShortNames
{
    private static readonly Regex[] Patterns = [Initials(), InitialsAndEnd(), Consonants(), Everything()];

    public static OrderedDictionary<string, string> Shorten(IEnumerable<string> names)
    {
        var lookup = new OrderedDictionary<string, string>();
        var colliding = names.ToList();
        for (var i = 0; colliding.Count > 0; i++)
        {
            var pattern = Patterns[Math.Min(i, Patterns.Length - 1)];
            foreach (var name in colliding) lookup[name] = string.Concat(pattern.Matches(name));
            colliding = [.. lookup.GroupBy(static pair => pair.Value)
                .Where(static group => group.Count() > 1)
                .SelectMany(static group => group)
                .Select(static pair => pair.Key)];
        }
        return lookup;
    }

    [GeneratedRegex(@"\b[a-z]|[A-Z]|[0-9]")]
    private static partial Regex Initials();

    [GeneratedRegex(@"\b[a-z]|[A-Z]|[0-9]|.$")]
    private static partial Regex InitialsAndEnd();

    [GeneratedRegex(@"\b[a-z]|[^aeiou]")]
    private static partial Regex Consonants();

    [GeneratedRegex(".")]
    private static partial Regex Everything();
}
