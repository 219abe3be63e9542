using Varnolo.Config;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Cosmetics;

/// <summary>A skin as listed in the catalogue.</summary>
public record Cosmetic : IValidatedConfigData
{
    public const string ByLevel = "level";

    /// <summary>Identifies the cosmetic, and the look of its board or stones.</summary>
    public string Id { get; init; } = "";
    public string ItemType { get; init; } = "";
    public string ItemName { get; init; } = "";
    public string Rarity { get; init; } = "";
    public string FlavorDescription { get; init; } = "";

    /// <summary>The cosmetic is shown, still locked, once the player has completed this level.</summary>
    public int VisibleFromLevel { get; init; }
    public bool RewardChestEligible { get; init; }

    /// <summary>Whether every player has the cosmetic from the start.</summary>
    public bool DefaultInventory { get; init; }

    /// <summary>"level" if the cosmetic is unlocked at <see cref="UnlockLevel"/>.</summary>
    public string UnlockType { get; init; } = "";
    public string PurchaseType { get; init; } = "";
    public int PurchaseAmount { get; init; }
    public int UnlockLevel { get; init; }
    public string UnlockDescription { get; init; } = "";

    public bool IsUnlockedAt(int level) => !DefaultInventory && UnlockType == ByLevel && UnlockLevel <= level;

    public bool IsVisibleAt(int level) => VisibleFromLevel <= level && level < UnlockLevel;

    public bool IsNewAt(int level) => !DefaultInventory && VisibleFromLevel == level;

    public bool ValidateData() => Id != "";
}

public sealed record BoardCosmetic : Cosmetic;

public sealed record StoneCosmetic : Cosmetic;

internal sealed class BoardCosmeticData
{
    public List<BoardCosmetic> BoardCosmetics { get; init; } = [];
}

internal sealed class StoneCosmeticData
{
    public List<StoneCosmetic> StoneCosmetics { get; init; } = [];
}

/// <summary>A skin with its catalogue entry and the player's state. Changes made here aren't written to the wallet.</summary>
public abstract class CataloguedCollectible(Cosmetic data, ICollectible collectible)
    : CosmeticCollectible(data.Id, collectible.IsUnlocked, collectible.IsEquipped, collectible.IsViewed)
{
    public Cosmetic Data { get; } = data;
}

public sealed class BoardCosmeticCollectible(BoardCosmetic data, ICollectible collectible) : CataloguedCollectible(data, collectible);

public sealed class StoneCosmeticCollectible(StoneCosmetic data, ICollectible collectible) : CataloguedCollectible(data, collectible);
