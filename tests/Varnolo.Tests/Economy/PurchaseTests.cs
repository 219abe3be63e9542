using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Payments;
using Varnolo.Economy.Rewards;
using Varnolo.Economy.StandIns;
using Varnolo.Players.Mercantile;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;

namespace Varnolo.Tests.Economy;

public class PurchaseTests
{
    private const string Product = "com.varnolo.gem_pouch.2.99";

    private static readonly RewardItem Boosts = new(RewardItemType.Boost, "boost_swap_item", 3, "uncommon");

    [Fact]
    public void Gems_buy_boosts_once()
    {
        using var run = new GameRun();
        run.Wallet.AddAmount(WalletConst.GemID, 50);
        var before = CountBoosts(run);
        Assert.True(Buy(run, WalletPaymentData.Gems(40), Boosts).IsComplete);
        Assert.Equal((10, before + 3), (run.Wallet.GetAmount(WalletConst.GemID), CountBoosts(run)));

        var refused = Buy(run, WalletPaymentData.Gems(40), Boosts);
        Assert.Equal((false, PaymentResultType.InsufficientFunds), (refused.IsComplete, refused.FailureReason));
        Assert.Equal((10, before + 3), (run.Wallet.GetAmount(WalletConst.GemID), CountBoosts(run)));
    }

    private static PurchaseResult Buy(GameRun run, IPaymentData payment, params RewardItem[] rewards)
    {
        PurchaseResult? result = null;
        run.Host.Run(async () => result = await run.Get<PurchaseFlow>().Buy(payment, rewards), 60);
        return result!;
    }

    private static int CountBoosts(GameRun run) => run.Player.MultiWareInventory.MultiItems.Find(static item => item.Ware?.ID == Boosts.Id).Amount;
}
