/*
 * Turns the amount of a bundle item into text, formatted the same way in every culture.
 */
using System.Globalization;

namespace Varnolo.Economy.Offers;

/// <summary>Members of <see cref="StoreBundleItem"/> that the game doesn't use.</summary>
internal static class StoreBundleItemExtensions
{
    extension(StoreBundleItem item)
    {
        // An InfiniteLife amount of 30 becomes "30 min", while 30 of a currency stays "30". A type
        // that isn't listed throws, so a new one needs a case here.
        public string GetAmount() => item.Type switch
        {
            StoreBundleItemType.InfiniteLife => $"{item.Amount.ToString(CultureInfo.InvariantCulture)} min",
            StoreBundleItemType.Life or StoreBundleItemType.Currency or StoreBundleItemType.PowerUp or StoreBundleItemType.Customization =>
                item.Amount.ToString(CultureInfo.InvariantCulture),
            _ => throw new ArgumentOutOfRangeException(nameof(item.Type), item.Type, "Bundles cannot contain this type of item"),
        };
    }
}
