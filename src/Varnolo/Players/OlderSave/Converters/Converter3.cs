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
        var registers = save.Profile[Registers]!.Select(static entry => (Group: (string?)entry["group"] ?? "", Id: (int?)entry["id"] ?? 0)).ToList();
        foreach (var group in registers.Where(static entry => entry.Group != "").GroupBy(static entry => entry.Group, static entry => entry.Id).ToArray())
        {
            var completedIds = group.ToHashSet();
            var lastId = Math.Clamp(completedIds.Max(), 1, MaxLessons);
            registers.AddRange(Enumerable.Range(1, lastId).Where(id => !completedIds.Contains(id)).Select(id => (group.Key, id)));
        }
        save.Profile[Registers] = new JArray(registers.OrderBy(static entry => entry.Group, StringComparer.Ordinal).ThenBy(static entry => entry.Id)
            .Select(static entry => new JObject { ["group"] = entry.Group, ["id"] = entry.Id }));
    }
}
