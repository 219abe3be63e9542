using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Save;

namespace Varnolo.Players.Wallets;

/// <inheritdoc cref="INewUserWallet"/>
internal sealed partial class NewUserWallet() : BaseService(autoInitialize: false), INewUserWallet
{
    [Injected] private partial IWalletDataProvider Wallet { get; }
    [Injected] private partial NewPlayer NewPlayer { get; }

    public void InitializeNewUserWallet()
    {
        if (!NewPlayer.IsNewUser) return;
        foreach (var id in new[] { WalletConst.GemID, WalletConst.CoinID })
            if (!Wallet.HasWalletItem(id)) Wallet.AddAmountDeferred(id, amount: 0);
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
