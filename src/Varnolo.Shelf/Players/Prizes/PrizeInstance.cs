/*
 * Converts a prize to a flat record for JSON and back. Of picks the ID, amount and tag by the kind
 * of prize and copies the rest. Restore looks the ID up in the assets, builds a new prize and then
 * sets the uniqueness and source on it. Both switch on the type, so a new kind of prize needs a
 * case in each, or it is saved without an ID and restored as null.
 */
using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;

namespace Varnolo.Players.Prizes;

/// <summary>A prize in the format of older saves, which refer to items by ID. The format loses the number of lives: they are restored as 0.</summary>
internal sealed record PrizeInstance(
    [property: JsonProperty("type")] Prize.Type Type,
    [property: JsonProperty("id")] string? ID,
    [property: JsonProperty("amount")] double Value,
    [property: JsonProperty("unique")] bool Unique,
    [property: JsonProperty("uniqueId")] string? UniqueId,
    [property: JsonProperty("tag")] string? Tag,
    [property: JsonProperty("prizeSource")] string? PrizeSource,
    [property: JsonProperty("prizeSourceName")] string? PrizeSourceName)
{
    /// <summary>
    /// Kept out of the JSON because it follows from Value. The cast drops the fraction, so a stored
    /// 2.9 is restored as 2, for currencies too.
    /// </summary>
    [JsonIgnore] public int Amount => (int)Value;

    public static PrizeInstance Of(Prize prize)
    {
        var (id, amount, tag) = prize.PrizeType switch
        {
            Prize.Type.Currency => (prize.CurrencyAmount.Currency?.ID, prize.CurrencyAmount.Units, null),
            Prize.Type.Powerup => (prize.Powerup!.ID, 1, null),
            Prize.Type.Ware => (prize.Ware!.ID, 1, null),
            Prize.Type.MultiWare => (prize.MultiWare.Ware!.ID, prize.MultiWare.Amount, prize.MultiWare.Tag),
            // Lives and infinite lives.
            _ => ((string?)null, 0d, (string?)null),
        };
        return new(prize.PrizeType, id, amount, prize.Unique, prize.UniqueId, tag, prize.PrizeSource, prize.PrizeSourceName);
    }

    /// <summary>Returns the prize, or null if its item no longer exists in the game.</summary>
    public Prize? Restore(AssetRepository assets)
    {
        // Infinite lives take the default here, not the stored amount, which Of sets to 0.
        var prize = Type switch
        {
            Prize.Type.Currency => assets.GetStageasset<Currency>(ID) is { } currency ? new Prize(currency.OfAmount(Amount)) : null,
            Prize.Type.Powerup => assets.GetComponent<Powerup>(ID) is { } powerup ? new Prize(powerup) : null,
            Prize.Type.Ware => assets.GetStageasset<Ware>(ID) is { } ware ? new Prize(ware) : null,
            Prize.Type.MultiWare => assets.GetStageasset<Ware>(ID) is { } ware ? new Prize(new MultiWare(Tag, ware, Amount)) : null,
            Prize.Type.Life => Prize.MakeLivesPrize(Amount),
            Prize.Type.InfiniteLives => Prize.MakeInfiniteLivesPrize(Prize.DefaultInfiniteLives),
            _ => null,
        };
        if (prize == null) return null;
        prize.Unique = Unique;
        prize.UniqueId = UniqueId;
        // A null source becomes an empty string, while a null source name is passed on as it is.
        prize.SetSource(PrizeSource ?? "", PrizeSourceName);
        return prize;
    }
}
