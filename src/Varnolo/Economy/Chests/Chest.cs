using Newtonsoft.Json;
using Varnolo.Players.Prizes;

namespace Varnolo.Economy.Chests;

/// <summary>What a chest can contain and how it looks. It never contains items with a maximum of 0.</summary>
public sealed record Chest
{
    public static readonly Chest None = new();

    /// <summary>Identifies this chest.</summary>
    [JsonProperty("name")] public string Name { get; init; } = "";
    [JsonProperty("displayName")] public string DisplayName { get; init; } = "";

    /// <summary>The group from which a chest is drawn, for example "star", "boss" or "adchest".</summary>
    [JsonProperty("type")] public string Type { get; init; } = "";
    [JsonProperty("typeWeight")] public int TypeWeight { get; init; }
    [JsonProperty("graphicsObject")] public string GraphicsObject { get; init; } = "";
    [JsonProperty("backgroundColor")] public string BackgroundColor { get; init; } = "";
    [JsonProperty("objectColor")] public string ObjectColor { get; init; } = "";
    [JsonProperty("sizeFactor")] public float SizeFactor { get; init; }

    /// <summary>The chest is available if the player's next level is in this range.</summary>
    [JsonProperty("minLevel")] public int MinLevel { get; init; }
    [JsonProperty("maxLevel")] public int MaxLevel { get; init; }

    [JsonProperty("minJewels")] public int MinJewels { get; init; }
    [JsonProperty("maxJewels")] public int MaxJewels { get; init; }
    [JsonProperty("minCoins")] public int MinCoins { get; init; }
    [JsonProperty("maxCoins")] public int MaxCoins { get; init; }
    [JsonProperty("minRandomBoosts")] public int MinRandomBoosts { get; init; }
    [JsonProperty("maxRandomBoosts")] public int MaxRandomBoosts { get; init; }
    [JsonProperty("minLives")] public int MinLives { get; init; }
    [JsonProperty("maxLives")] public int MaxLives { get; init; }
    [JsonProperty("minUnlimitedLivesMinutes")] public int MinUnlimitedLivesMinutes { get; init; }
    [JsonProperty("maxUnlimitedLivesMinutes")] public int MaxUnlimitedLivesMinutes { get; init; }

    // Chances are in percent.
    [JsonProperty("cosmeticChance")] public int CosmeticChance { get; init; }
    [JsonProperty("cosmeticQuantity")] public int CosmeticQuantity { get; init; }
    [JsonProperty("cosmeticGroups")] public List<string> CosmeticGroups { get; init => field = value ?? []; } = [];

    /// <summary>The chance of a perk. Chests never contain more than one.</summary>
    [JsonProperty("perkShardChance")] public int PerkShardChance { get; init; }

    /// <summary>The only boost that the chest can contain. If empty, any boost that the player can use.</summary>
    [JsonProperty("boostTypeOverride")] public string BoostTypeOverride { get; init; } = "";

    // The table also has these fields, but the game doesn't use them.
    [JsonProperty("isDefault")] public bool IsDefault { get; init; }
    [JsonProperty("minPerkShardQuantity")] public int MinPerkShardQuantity { get; init; }
    [JsonProperty("maxPerkShardQuantity")] public int MaxPerkShardQuantity { get; init; }
    [JsonProperty("perkTypeOverride")] public string PerkTypeOverride { get; init; } = "";

    public bool HasLevel(int level) => MinLevel <= level && level <= MaxLevel;

    /// <summary>Draws a chest by weight. Returns <see cref="None"/> if there is none.</summary>
    public static Chest SelectChestFromFilteredList(IReadOnlyList<Chest> chests) =>
        chests.Count == 1 ? chests[0] : Draws.ByWeight(chests, static chest => chest.TypeWeight) ?? None;

    /// <summary>Returns what the chest may contain, to show it before the purchase.</summary>
    public List<ChestPotentialPrize> GetPotentialItems()
    {
        const int Always = 100;
        ChestPotentialPrize[] all =
        [
            new(Prize.Type.Currency, "jewel", Always, MinJewels, MaxJewels),
            new(Prize.Type.Currency, "coin", Always, MinCoins, MaxCoins),
            new(Prize.Type.MultiWare, BoostTypeOverride is "" ? "random" : BoostTypeOverride, Always, MinRandomBoosts, MaxRandomBoosts),
            new(Prize.Type.Life, "", Always, MinLives, MaxLives),
            new(Prize.Type.Ware, "", CosmeticChance, CosmeticQuantity, CosmeticQuantity),
            new(Prize.Type.InfiniteLives, "", Always, MinUnlimitedLivesMinutes, MaxUnlimitedLivesMinutes),
        ];
        return [.. all.Where(static prize => prize is { Chance: > 0, Maximal: > 0 })];
    }
}

/// <summary>A kind of item that a chest may contain.</summary>
/// <param name="Name">The currency or the boost. Empty for other items.</param>
/// <param name="Chance">In percent.</param>
public sealed record ChestPotentialPrize(Prize.Type Type, string Name, int Chance, int Minimal, int Maximal)
{
    public string Display => Type == Prize.Type.InfiniteLives
        ? FormatRange(static minutes => Core.Utilities.TimeSpanExtension.ShowBiggestTime(TimeSpan.FromMinutes(minutes)))
        : FormatRange(static amount => $"{amount}");

    /// <summary>The amount that the chest always contains, or 0 if it may contain none.</summary>
    public int GuaranteedAmount => Chance >= 100 ? Minimal : 0;

    private string FormatRange(Func<int, string> format) => GuaranteedAmount == Maximal ? format(Maximal) : $"{format(GuaranteedAmount)}-{format(Maximal)}";
}
