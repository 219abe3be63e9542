namespace Varnolo.Players.Wallets;

/// <summary>So many of something in the wallet.</summary>
/// <param name="type">One of <see cref="WalletItemType"/>.</param>
public class WalletItem(string id, int amount, string type)
{
    public string Id { get; } = id;
    public int Amount { get; set; } = amount;
    public string Type { get; } = type;
}

/// <summary>Whatever is counted: gems, coins, boosts.</summary>
public class CurrencyWallet(string id, int amount, string type = WalletItemType.Currency) : WalletItem(id, amount, type);

/// <summary>All cosmetics of one kind that the player owns or could own.</summary>
public class CosmeticWallet(string id, int amount, string type, List<ICollectible> collectibles) : WalletItem(id, amount, type)
{
    public List<ICollectible> CollectiblesInWallet { get; } = collectibles;
}

internal class ConsumableWallet(string id, int amount, string type) : WalletItem(id, amount, type);

internal class CollectibleWallet(string id, int amount, string type, List<ICollectible> collectibles) : CosmeticWallet(id, amount, type, collectibles);
