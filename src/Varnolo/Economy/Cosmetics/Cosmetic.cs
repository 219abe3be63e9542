using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Cosmetics;

/// <summary>A skin as the catalogue tells it.</summary>
public record Cosmetic
{
    public const string ByLevel = "level";

    /// <summary>Also the id of the board's or the stones' look.</summary>
    public string Id { get; init; } = "";
    public string ItemType { get; init; } = "";
    public string ItemName { get; init; } = "";
    public string Rarity { get; init; } = "";
    public string FlavorDescription { get; init; } = "";

    /// <summary>The last won level from which on it is shown, still locked.</summary>
    public int VisibleFromLevel { get; init; }
    public bool RewardChestEligible { get; init; }

    /// <summary>Everybody has it from the start.</summary>
    public bool DefaultInventory { get; init; }

    /// <summary>"level" for what comes with <see cref="UnlockLevel"/>.</summary>
    public string UnlockType { get; init; } = "";
    public string PurchaseType { get; init; } = "";
    public int PurchaseAmount { get; init; }
    public int UnlockLevel { get; init; }
    public string UnlockDescription { get; init; } = "";

    public bool IsUnlockedAt(int level) => !DefaultInventory && UnlockType == ByLevel && UnlockLevel <= level;

    public bool IsVisibleAt(int level) => VisibleFromLevel <= level && level < UnlockLevel;

    public bool IsNewAt(int level) => !DefaultInventory && VisibleFromLevel == level;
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

/// <summary>What the player has of a skin, together with what the catalogue says about it. The wallet does not hear of changes here.</summary>
public abstract class CataloguedCollectible(Cosmetic data, ICollectible owned)
    : CosmeticCollectible(data.Id, owned.IsUnlocked, owned.IsEquipped, owned.IsViewed)
{
    public Cosmetic Data { get; } = data;
}

public sealed class BoardCosmeticCollectible(BoardCosmetic data, ICollectible owned) : CataloguedCollectible(data, owned);

public sealed class StoneCosmeticCollectible(StoneCosmetic data, ICollectible owned) : CataloguedCollectible(data, owned);
