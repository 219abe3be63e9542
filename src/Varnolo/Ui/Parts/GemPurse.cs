using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Parts;

/// <summary>Shows the player's gems in front of a popup that costs gems. It is in the same place as in the wallet bar, even during a match.</summary>
internal sealed partial class GemPurse : StageletServiceReceiver
{
    private readonly Counter _gems = new(GemArt.Gem);

    [Injected] private partial IWalletDataProvider Wallet { get; }

    public Stagenode Build() => new Stagenode("Purse") { this, _gems.At(Grid.Margin, Grid.Margin) }.Fill();

    protected override void OnEnable()
    {
        _gems.Number = Wallet.GetAmount(WalletConst.GemID);
        Wallet.SubscribeOnItemAmountChanged(WalletConst.GemID, CountTo);
    }

    protected override void OnDisable() => Wallet.UnsubscribeOnItemAmountChanged(WalletConst.GemID, CountTo);

    private void CountTo(int gems) => _gems.CountTo(gems);
}
