using Newtonsoft.Json.Linq;

namespace Varnolo.Players.OlderSave.Converters;

/// <summary>
/// Adds missing lessons to old saves. A player who has completed the fourth lesson of a group, for example, has also completed the first three.
/// </summary>
internal sealed class Converter3 : IConverter
{
    private const string Registers = "onboardRegisters";

    /// <summary>The upper limit for the number of a lesson. A higher number means that the save is damaged.</summary>
    private const int MaxLessons = 10_000;

    public bool Viable(OldSave save) => save.Version <= 2 && save.Profile[Registers] is JArray { First: JObject };

    public void Convert(OldSave save)
    {
        var lessons = save.Profile[Registers]!.Select(static entry => (Group: (string?)entry["group"] ?? "", Id: (int?)entry["id"] ?? 0)).ToList();
        var idsByGroup = lessons.Where(static lesson => lesson.Group != "").ToLookup(static lesson => lesson.Group, static lesson => lesson.Id);
        foreach (var group in idsByGroup)
        {
            var lastId = Math.Clamp(group.Max(), 1, MaxLessons);
            var missingIds = Enumerable.Range(1, lastId).Except(group);
            lessons.AddRange(missingIds.Select(id => (group.Key, id)));
        }
        var sorted = lessons.OrderBy(static lesson => lesson.Group, StringComparer.Ordinal).ThenBy(static lesson => lesson.Id);
        save.Profile[Registers] = new JArray(sorted.Select(static lesson => new JObject { ["group"] = lesson.Group, ["id"] = lesson.Id }));
    }
}
