namespace Varnolo.Players.Mercantile;

/// <summary>Members of <see cref="CurrencyAmount"/> that the game doesn't use.</summary>
internal static class CurrencyAmountExtensions
{
    extension(CurrencyAmount amount)
    {
        /// <summary>No amount of no currency.</summary>
        public static CurrencyAmount Null => default;

        /// <summary>The currency's name in the singular or plural, to be written after the amount.</summary>
        public string Descriptor => amount.IntValue == 1 ? amount.Currency!.SingularDescriptor : amount.Currency!.PluralDescriptor;
    }
}
