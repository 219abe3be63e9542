using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Save;

namespace Varnolo.Players.Wallets;

/// <inheritdoc cref="INewUserWallet"/>
public sealed class NewUserWallet() : BaseService(autoInitialize: false), INewUserWallet
{
    private IWalletDataProvider _walletDataProvider = null!;
    private NewPlayer _newPlayer = null!;

    public void InitializeNewUserWallet()
    {
        if (!_newPlayer.IsNewUser) return;
        foreach (var id in new[] { WalletConst.GemID, WalletConst.CoinID })
            if (!_walletDataProvider.HasWalletItem(id)) _walletDataProvider.AddCurrencyWalletDeferred(new(id, 0));
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _walletDataProvider);
        dependencyResolver.Inject(out _newPlayer);
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
