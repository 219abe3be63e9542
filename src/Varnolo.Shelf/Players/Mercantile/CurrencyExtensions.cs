using Stagix;

namespace Varnolo.Players.Mercantile;

/// <summary>Members of <see cref="Currency"/> that the game doesn't use.</summary>
internal static class CurrencyExtensions
{
    extension(Currency currency)
    {
        public Currency.Discretion Counting => currency.HasFractions ? Currency.Discretion.Float : Currency.Discretion.Integer;

        // The next five methods return the first info with this name and the type that they are named after. They throw if there is none.

        public string GetTextInfo(string infoName) => (string)currency.Find(infoName, Currency.CurrencyInfoType.Text)!;

        public Color GetColorInfo(string infoName) => (Color)currency.Find(infoName, Currency.CurrencyInfoType.Color)!;

        public Sprite GetImageInfo(string infoName) => (Sprite)currency.Find(infoName, Currency.CurrencyInfoType.Image)!;

        public Stagemold GetStagemoldInfo(string infoName) => (Stagemold)currency.Find(infoName, Currency.CurrencyInfoType.Stagemold)!;

        public T? GetObjectInfo<T>(string infoName) where T : class => currency.Find(infoName, Currency.CurrencyInfoType.Object) as T;

        public bool HasInfo<T>(string infoName) => currency.CurrencyInfos.Find(info => info.Name == infoName)?.Value is T;

        private object? Find(string infoName, Currency.CurrencyInfoType type)
        {
            var found = currency.CurrencyInfos.Find(info => info.Type == type && info.Name == infoName);
            if (found == null) throw new ArgumentException($"Currency {type.ToString().ToLowerInvariant()} info '{infoName}' not found.");
            return found.Value;
        }
    }
}
