using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Parts;

/// <summary>Shows the player's gems beside a popup that costs gems, in the same place as the wallet bar.</summary>
internal sealed partial class GemPurse : StageletServiceReceiver
{
    private readonly Counter _gems = new(GemArt.Gem);

    [Injected] private partial IWalletDataProvider Wallet { get; }

    public Stagenode Build() => new Stagenode("Purse") { this, new Larger(_gems), _gems.At(Grid.Margin, Grid.Margin) }.Fill();

    protected override void OnEnable()
    {
        _gems.Number = Wallet.GetAmount(WalletConst.GemID);
        Wallet.SubscribeOnItemAmountChanged(WalletConst.GemID, CountTo);
    }

    protected override void OnDisable() => Wallet.UnsubscribeOnItemAmountChanged(WalletConst.GemID, CountTo);

    private void CountTo(int gems) => _gems.CountTo(gems);

    /// <summary>Enlarges the counter as much as the wallet, and places it where the wallet has its gems. During a match, it's in the middle.</summary>
    private sealed class Larger(Counter gems) : WideLayout
    {
        private Wallet? _wallet;

        protected override void OnEnable()
        {
            base.OnEnable();
            _wallet = Stage.Scenes.FindFirst<Wallet>();
        }

        protected override WidePlace FindPlace(Rect wideWindow)
        {
            var place = gems.Node.AnchoredPosition;
            if (_wallet is not { IsDestroyed: false, FirstCounter.Node: var walletGems }) return new(From: place, To: place with { X = 0 }, PagePart.WholeScale);
            return new(From: place, To: walletGems.WorldPosition * Canvas.PixelsPerUnit, walletGems.WorldScale.X);
        }
    }
}
