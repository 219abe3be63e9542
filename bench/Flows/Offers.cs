using System.Globalization;
using System.Text.RegularExpressions;
using Varnolo.Economy.Payments;

namespace Bench.Flows;

/// <summary>Records what tapped buttons offered: prices, what they buy, and the reward for a level.</summary>
sealed partial class Offers
{
    private readonly List<(decimal[] Button, decimal[] Card)> _offers = [];

    /// <summary>The gems promised by the button on the results screen of a won level.</summary>
    public int LevelGems { get; private set; }

    public void BeginLevel() => LevelGems = 0;

    /// <param name="card">The text of the card that contains the button.</param>
    /// <param name="hasAdvert">Whether the offer requires watching an advert, which the player may skip.</param>
    public void Add(string button, string card, bool hasAdvert)
    {
        _offers.Add((Read(button), Read(card)));
        if (!hasAdvert && TakeButton().Match(button) is { Success: true } match) LevelGems = int.Parse(match.Groups[1].ValueSpan, CultureInfo.InvariantCulture);
    }

    /// <summary>Whether a tapped button offered this purchase at this price. Each tap allows only one purchase.</summary>
    public bool TryUse(Transaction purchase)
    {
        var price = purchase.PaymentData is StagixIAPPaymentData { IAPData: { } money } ? money.UsdPrice : purchase.PaymentData.Amount;
        // A chest's contents are shown on its cards rather than on the button.
        var amount = purchase.RewardData.RewardItems is [{ Amount: > 1 } reward] ? reward.Amount : (decimal?)null;
        var index = _offers.FindIndex(offer => offer.Button.Contains(price) && (amount == null || offer.Card.Contains(amount.Value)));
        if (index >= 0) _offers.RemoveAt(index);
        return index >= 0;
    }

    private static decimal[] Read(string text) =>
        [.. Number().Matches(text).Select(static number => decimal.Parse(number.Value, NumberStyles.Number, CultureInfo.InvariantCulture))];

    [GeneratedRegex(@"\d[\d,]*(\.\d+)?")]
    private static partial Regex Number();

    [GeneratedRegex(@"^TAKE (\d+)$")]
    private static partial Regex TakeButton();
}
