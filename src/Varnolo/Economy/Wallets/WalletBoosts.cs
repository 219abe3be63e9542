/*
 * Makes the wallet follow the profile's boost counts. After the wallet and then the profile have
 * loaded, it listens to both: a profile change is written to the wallet, and a wallet change is
 * overwritten with the profile's amount. Each subscription is owned together with its removal.
 */
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Players.Powerups;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Wallets;

/// <summary>Keeps the wallet's boost counts in line with the player's profile, and reverts any other change to them.</summary>
internal sealed partial class WalletBoosts() : BaseService(autoInitialize: true)
{
    [Injected] private partial IWalletDataProvider Wallet { get; }
    [Injected] private partial PlayerProfileLoader PlayerProfileLoader { get; }

    protected override async Task OnInitialize()
    {
        await Wallet.Initialize();
        var player = await PlayerProfileLoader.Initialize();
        player.OnPowerupAmountChanged += Write;
        Own(new Subscription(() => player.OnPowerupAmountChanged -= Write));
        foreach (var id in BoostKind.All.Select(static kind => kind.WareId))
        {
            Wallet.SubscribeOnItemAmountChanged(id, OnAmountChanged);
            Own(new Subscription(() => Wallet.UnsubscribeOnItemAmountChanged(id, OnAmountChanged)));
            RestoreAmount(id);

            // SetAmount calls this again from inside itself. With 3 in the profile and 5 in the
            // wallet, it writes 3, and the nested call ends because 3 is already there.
            void OnAmountChanged(int _) => RestoreAmount(id);
        }

        void RestoreAmount(string id) => Wallet.SetAmount(id, player.MultiWareInventory.MultiItems.Find(item => item.Ware?.ID == id).Amount);
    }

    private void Write(Powerup powerup, int amount) => Wallet.SetAmount(powerup.Ware.ID, amount);
}
