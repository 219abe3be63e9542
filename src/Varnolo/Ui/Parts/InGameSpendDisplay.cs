using Varnolo.Economy.Spends;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Parts;

/// <summary>Shows on a button how the player pays: with a currency, by watching an advert, or not at all.</summary>
public static class InGameSpendDisplay
{
    /// <param name="spends">Provides the time until the next advert is available. Null if the player needn't wait.</param>
    public static void Display(this PriceButton button, InGameSpend spend, IInGameSpendService? spends = null)
    {
        var price = spend.CurrencyAmount;
        button.Price = spend.Method switch
        {
            InGameSpendMethod.Free => Price.Free,
            InGameSpendMethod.Ad => Price.Ad,
            InGameSpendMethod.Currency when WalletConst.ConvertToWalletConst(price.Currency!.ID) == WalletConst.CoinID => Price.Coins(price.IntValue),
            InGameSpendMethod.Currency => Price.Gems(price.IntValue),
            _ => throw new ArgumentOutOfRangeException(nameof(spend), spend.Method, "Unsupported payment method"),
        };
        if (spend.Method == InGameSpendMethod.Ad && spends?.GetCounter(spend) is { IsCounting: true } counter) button.CoolDown(() => counter.RemainingTimeSpan);
    }
}
