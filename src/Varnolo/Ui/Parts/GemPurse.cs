using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Parts;

/// <summary>Shows the player's gems beside a popup that costs gems. It is in the same place as in the wallet bar, even during a match.</summary>
internal sealed partial class GemPurse : StageletServiceReceiver
{
    private readonly Counter _gems = new(GemArt.Gem);

    [Injected] private partial IWalletDataProvider Wallet { get; }

    public Stagenode Build() => new Stagenode("Purse") { this, new Larger(), _gems.At(Grid.Margin, Grid.Margin) }.Fill();

    protected override void OnEnable()
    {
        _gems.Number = Wallet.GetAmount(WalletConst.GemID);
        Wallet.SubscribeOnItemAmountChanged(WalletConst.GemID, CountTo);
    }

    protected override void OnDisable() => Wallet.UnsubscribeOnItemAmountChanged(WalletConst.GemID, CountTo);

    private void CountTo(int gems) => _gems.CountTo(gems);

    /// <summary>Enlarges the counter as much as popups, so that it ends where the popup's picture begins.</summary>
    private sealed class Larger : WideLayout
    {
        private static readonly Vector2 Middle = new(0, Canvas.Height / 2 - Grid.Margin - 36);

        private protected override WidePlace FindPlace(Rect wideWindow) => new(From: Middle, To: Middle, PopupPlace.UsualScale);
    }
}
