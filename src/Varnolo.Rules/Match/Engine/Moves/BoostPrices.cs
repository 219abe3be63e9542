using Newtonsoft.Json.Linq;

namespace Varnolo.Match.Engine;

/// <summary>
/// The price of each boost in stones, from the powerup table that ships with the game. Duels use these prices on every
/// machine. Levels use the table that the game has loaded, which may be a newer one from the server.
/// </summary>
public static class BoostPrices
{
    private static readonly Dictionary<string, int> ShippedPrices = Read();

    /// <param name="powerupId">The id in the table. Unknown powerups cost one stone.</param>
    public static int Of(string powerupId) => ShippedPrices.GetValueOrDefault(powerupId, 1);

    private static Dictionary<string, int> Read()
    {
        using var reader = new StreamReader(typeof(BoostPrices).Assembly.GetManifestResourceStream("PowerUps.json")!);
        var rows = JObject.Parse(reader.ReadToEnd())["powerUps"]!;
        return rows.ToDictionary(static row => (string)row["id"]!, static row => (int)row["cost"]!);
    }
}
