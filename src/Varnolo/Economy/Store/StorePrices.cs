using System.Globalization;
using System.Text.RegularExpressions;
using Stagix;
using Varnolo.Economy.Payments;

namespace Varnolo.Economy.Store;

/// <summary>Reads the prices and names of the store's products.</summary>
internal static partial class StorePrices
{
    private const string NoPrice = "--", NoIncreasedPrice = "---";

    /// <summary>The culture that prices are formatted in: the player's region or, if that has no currency, the United States.</summary>
    internal static CultureInfo PriceCulture => PlayerCulture.Region is { IsNeutralCulture: false, NumberFormat.CurrencySymbol: not "¤" } region
        ? region
        : CultureInfo.GetCultureInfo("en-US");

    extension(IIAPService store)
    {
        /// <summary>Returns the price with its currency, or "--" if the store doesn't sell the product.</summary>
        public string GetLocalizedPriceString(string productId) => store.GetProduct(productId)?.PriceText ?? NoPrice;

        public double GetLocalizedPrice(string productId) => (double)(store.GetProduct(productId)?.Price ?? 0);

        /// <inheritdoc cref="ReadUsdPrice"/>
        public double GetUSDPriceFromProductId(string productId) => (double)ReadUsdPrice(productId);

        public string GetIsoCurrencyCode(string productId) => store.GetProduct(productId)?.CurrencyCode ?? "";

        public string GetProductName(string productId) => CombinedText.FromTable(store.GetProduct(productId)?.Title).ToEnglish();

        /// <summary>
        /// Returns the struck-out price of an offer: the product's price, scaled by the ratio of <paramref name="higher"/> to <paramref name="lower"/>.
        /// </summary>
        public string GetIncreasedPriceFor(string productId, decimal lower, decimal higher)
        {
            if (store.GetProduct(productId) is not { } product || lower == 0) return NoIncreasedPrice;
            var currency = PriceCulture.NumberFormat;
            // In some regions, prices have another decimal separator than other numbers.
            var format = new NumberFormatInfo
            {
                NumberDecimalSeparator = currency.CurrencyDecimalSeparator,
                NumberDecimalDigits = currency.CurrencyDecimalDigits,
            };
            var increasedPrice = product.Price * higher / lower;
            return ReplaceAmounts(product.PriceText, increasedPrice.ToString("F", format));
        }

        /// <summary>Creates a payment with all details of the product.</summary>
        /// <param name="productType">One of <see cref="ProductType"/>.</param>
        public StagixIAPPaymentData CreatePayment(string productId, string productType, string productSubType, string source)
        {
            var product = new IAPData(
                ProductType: productType,
                ProductSubType: productSubType,
                ProductId: productId,
                Source: source,
                Sku: productId,
                Price: (decimal)store.GetLocalizedPrice(productId),
                UsdPrice: (decimal)store.GetUSDPriceFromProductId(productId),
                CurrencyCode: store.GetIsoCurrencyCode(productId));
            return new StagixIAPPaymentData(productId, product);
        }
    }

    internal static string ReplaceAmounts(string priceText, string amount) => Amounts().Replace(priceText, amount);

    /// <summary>Returns the price at the end of the id, as in "com.brivonne.piggy.1.99", or 0 if there is none.</summary>
    internal static decimal ReadUsdPrice(string? productId)
    {
        var price = UsdPrice().Match(productId ?? "");
        return price.Success ? decimal.Parse(price.ValueSpan, CultureInfo.InvariantCulture) : 0;
    }

    [GeneratedRegex(@"\d+\.\d+$", RegexOptions.CultureInvariant)]
    private static partial Regex UsdPrice();

    /// <summary>Matches the amounts in a price text, with any kind of thousands separator. Arabic prices have "٫" before the decimals.</summary>
    [GeneratedRegex(@"\d{1,3}(?:[.,٫'’\s]\d{3})+(?:[.,٫]\d{1,2})?(?!\d)|\d+(?:[.,٫]\d{1,2})?")]
    private static partial Regex Amounts();
}
