using Newtonsoft.Json.Linq;

namespace Varnolo.Players.OlderSave.Converters;

/// <summary>Removes unclaimed prizes from old saves, because the game no longer has such prizes.</summary>
internal sealed class Converter2 : IConverter
{
    private const string Prizes = "unclaimedGachaPrizes";

    // Each prize is an object. An empty list stays as it is.
    public bool Viable(OldSave save) => save.Version <= 1 && save.Profile[Prizes] is JArray { First: JObject };

    public void Convert(OldSave save) => save.Profile[Prizes] = new JArray();
}
