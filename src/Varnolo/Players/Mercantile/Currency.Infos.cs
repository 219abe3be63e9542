using Stagix;

namespace Varnolo.Players.Mercantile;

// How screens display the currency: a list of named images, colours and texts. The game's own screens only need the icon.
public sealed partial class Currency
{
    public enum CurrencyInfoType { Color = 0, Image = 1, Text = 2, Stagemold = 3, Object = 4 }

    public List<CurrencyInfo> CurrencyInfos { get; init; } = [];

    /// <summary>The image shown next to amounts. Currencies that are never displayed have none, and throw an exception here.</summary>
    public Sprite? Icon => GetInfo<Sprite>("Icon");

    /// <summary>
    /// Returns the value of the first info with this name, which may be null. Throws if there is none, or if its value isn't a <typeparamref name="T"/>.
    /// </summary>
    public T GetInfo<T>(string infoName)
    {
        var found = CurrencyInfos.Find(info => info.Name == infoName);
        if (found == null) throw new ArgumentException($"Currency info '{infoName}' not found.");
        return (T)found.Value!;
    }

    public sealed record CurrencyInfo(string Name, object? Value)
    {
        public CurrencyInfoType Type => Value switch
        {
            Color => CurrencyInfoType.Color,
            Sprite => CurrencyInfoType.Image,
            string => CurrencyInfoType.Text,
            Stagemold => CurrencyInfoType.Stagemold,
            _ => CurrencyInfoType.Object,
        };
    }
}
