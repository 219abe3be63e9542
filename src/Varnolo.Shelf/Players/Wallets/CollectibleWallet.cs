namespace Varnolo.Players.Wallets;

// The next two are for kinds of items that the game doesn't have yet.

internal class ConsumableWallet(string id, int amount, string type) : WalletItem(id, amount, type);

internal class CollectibleWallet(string id, int amount, string type, List<ICollectible> collectibles) : CosmeticWallet(id, amount, type, collectibles);
