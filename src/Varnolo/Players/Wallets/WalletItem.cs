namespace Varnolo.Players.Wallets;

/// <summary>An item in the wallet, with its amount. The subclasses are items too, although their names end in "Wallet".</summary>
/// <param name="type">One of <see cref="WalletItemType"/>.</param>
public class WalletItem(string id, int amount, string type)
{
    public string Id { get; } = id;
    public int Amount { get; set; } = amount;
    public string Type { get; } = type;
}

/// <summary>An item with a count: gems, coins or boosts.</summary>
public class CurrencyWallet(string id, int amount, string type = WalletItemType.Currency) : WalletItem(id, amount, type);

/// <summary>The item for one kind of cosmetic. It lists all cosmetics of that kind that the player owns or can get.</summary>
public class CosmeticWallet(string id, int amount, string type, List<ICollectible> collectibles) : WalletItem(id, amount, type)
{
    public List<ICollectible> CollectiblesInWallet { get; } = collectibles;
}
