using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Parts;

/// <summary>
/// Shows the player's gems beside a popup that costs gems. It is in the same place as in the wallet bar, even during a match. In wide windows, popups are larger,
/// so it is further to the left.
/// </summary>
internal sealed partial class GemPurse : StageletServiceReceiver
{
    private readonly Counter _gems = new(GemArt.Gem);

    [Injected] private partial IWalletDataProvider Wallet { get; }

    public Stagenode Build() => new Stagenode("Purse") { this, new MakesRoom(), _gems.At(Grid.Margin, Grid.Margin) }.Fill();

    protected override void OnEnable()
    {
        _gems.Number = Wallet.GetAmount(WalletConst.GemID);
        Wallet.SubscribeOnItemAmountChanged(WalletConst.GemID, CountTo);
    }

    protected override void OnDisable() => Wallet.UnsubscribeOnItemAmountChanged(WalletConst.GemID, CountTo);

    private void CountTo(int gems) => _gems.CountTo(gems);

    private sealed class MakesRoom : WideLayout
    {
        private const float Distance = 440;

        private protected override WidePlace FindPlace(Rect wideWindow) => new(From: default, To: new(-Distance, 0), Scale: 1);
    }
}
