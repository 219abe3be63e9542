using Varnolo.Art;

namespace Varnolo.Players.Prizes;

public enum Rarity { Common = 0, Uncommon = 1, Fancy = 2, Rare = 3, Epic = 4, Legendary = 5 }

public static class Rarities
{
    /// <summary>Returns the frame, colour and name of a rarity.</summary>
    public static RarityLook Graphics(Rarity rarity) => RarityLook.All[(int)DefinedOrCommon(rarity)];

    public static string ToAssetString(Rarity rarity) => $"rarity_{ToString(rarity).ToLowerInvariant()}";

    public static string ToString(Rarity rarity) => $"{DefinedOrCommon(rarity)}";

    /// <summary>Returns the rarity with this label, ignoring case. Unknown labels count as common.</summary>
    public static Rarity FromString(string? label)
    {
        var isRarity = Enum.TryParse<Rarity>(label, ignoreCase: true, out var rarity) && Enum.IsDefined(rarity);
        // TryParse also accepts numbers, but those aren't labels.
        var isLabel = isRarity && !char.IsAsciiDigit(label![0]);
        return isLabel ? rarity : Rarity.Common;
    }

    private static Rarity DefinedOrCommon(Rarity rarity) => Enum.IsDefined(rarity) ? rarity : Rarity.Common;
}
