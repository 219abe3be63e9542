using System.Text.RegularExpressions;

namespace Varnolo.Online.Realtime;

/// <summary>
/// Shortens the names in a set, because every stored record repeats them. The patterns select the letters to keep. They are tried in
/// order, each only for names that still collide. The last one keeps the whole name.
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

    [GeneratedRegex(@"\b[a-z]|[^a^e^i^o^u]|[A-Z]|[0-9]")]
    private static partial Regex Consonants();

    [GeneratedRegex(".")]
    private static partial Regex Everything();
}
