using Newtonsoft.Json.Linq;

namespace Varnolo.Players.OlderSave.Converters;

/// <summary>Drops from the older generation's saves the prizes that were won but never claimed; their kinds no longer exist.</summary>
internal sealed class Converter2 : IConverter
{
    private const string Prizes = "unclaimedGachaPrizes";

    public bool Viable(OldSave save) => save.Version <= 1 && save.Profile[Prizes] is JArray { First: JObject };

    public void Convert(OldSave save) => save.Profile[Prizes] = new JArray();
}
