using System.Numerics;
using Stagix;
using Varnolo.Economy.Spends;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <summary>Shows on a button how something can be paid: its price, an advert with the time until the next one, or nothing.</summary>
internal static class InGameSpendDisplay
{
    public static void Display(this PriceButton button, InGameSpend spend, IInGameSpendService spends)
    {
        var price = spend.CurrencyAmount;
        button.Price = spend.Method switch
        {
            InGameSpendMethod.Free => Price.Free,
            InGameSpendMethod.Ad => Price.Ad,
            InGameSpendMethod.Currency when WalletConst.ConvertToWalletConst(price.Currency!.ID) == WalletConst.CoinID => Price.Coins(price.IntValue),
            InGameSpendMethod.Currency => Price.Gems(price.IntValue),
            _ => throw new ArgumentOutOfRangeException(nameof(spend), spend.Method, "Nothing can be paid like this"),
        };
        if (spend.Method == InGameSpendMethod.Ad && spends.GetCounter(spend) is { IsCounting: true } counter) button.CoolDown(() => counter.RemainingTimeSpan);
    }
}

/// <summary>Several ways to pay for the same thing, one above the other.</summary>
/// <param name="initiated">Told which one the player has chosen.</param>
internal sealed class InGameSpendOptionSetDisplay(IReadOnlyList<InGameSpend> options, IInGameSpendService spends, Action<int> initiated) : Widget
{
    private const float Gap = 24;

    private readonly PriceButton[] _buttons = [.. options.Select((_, index) => new PriceButton(Price.Free, () => initiated(index)))];

    public override Vector2 PreferredSize => new(_buttons[0].PreferredSize.X, _buttons.Length * (_buttons[0].PreferredSize.Y + Gap) - Gap);

    protected override void Build()
    {
        Node.Add(new VerticalGroup { Spacing = Gap });
        foreach (var button in _buttons) Node.Add((Stagenode)button);
        Refresh(null);
        spends.OnAdSpendUpdate += Refresh;
        Own(new Subscription(() => spends.OnAdSpendUpdate -= Refresh));
    }

    /// <summary>After an advert the next one has to wait.</summary>
    private void Refresh(InGameSpend? changed)
    {
        for (var i = 0; i < _buttons.Length; i++)
            if (changed == null || options[i].AdTracker == changed.AdTracker) _buttons[i].Display(options[i], spends);
    }
}
