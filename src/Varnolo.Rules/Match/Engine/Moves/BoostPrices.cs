using Newtonsoft.Json.Linq;

namespace Varnolo.Match.Engine;

/// <summary>
/// The stones that each boost costs, as the table of powerups ships them. Duels go by these on every machine; levels
/// follow the table that the game has loaded, which may have come from afar.
/// </summary>
public static class BoostPrices
{
    private static readonly Dictionary<string, int> Shipped = Read();

    /// <param name="powerupId">As the table calls it; one that is not there costs a stone.</param>
    public static int Of(string powerupId) => Shipped.GetValueOrDefault(powerupId, 1);

    private static Dictionary<string, int> Read()
    {
        using var reader = new StreamReader(typeof(BoostPrices).Assembly.GetManifestResourceStream("PowerUps.json")!);
        return JObject.Parse(reader.ReadToEnd())["powerUps"]!.ToDictionary(static row => (string)row["id"]!, static row => (int)row["cost"]!);
    }
}
