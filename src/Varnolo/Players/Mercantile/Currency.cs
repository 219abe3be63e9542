using Stagix;

namespace Varnolo.Players.Mercantile;

/// <summary>A unit such as gems, coins or lives. <see cref="CurrencyInfos"/> define its icon and colour.</summary>
/// <param name="name">The name used in messages.</param>
public sealed class Currency(string id, string name) : Stageasset
{
    public enum Discretion
    {
        /// <summary>Amounts can have fractions.</summary>
        Float = 0,

        /// <summary>There are only whole numbers.</summary>
        Integer = 1,
    }

    public enum CurrencyInfoType { Color = 0, Image = 1, Text = 2, Stagemold = 3, Object = 4 }

    public string ID { get; } = id;
    public string Name { get; } = name;
    public Discretion Counting { get; init; } = Discretion.Integer;
    public bool HasFractions => Counting == Discretion.Float;

    /// <summary>The singular and the plural of the currency's name, for texts with an amount.</summary>
    public string SingularDescriptor { get; init; } = name;
    public string PluralDescriptor { get; init; } = name + "s";

    /// <summary>Images, colours and texts for the currency, which screens find by name.</summary>
    public List<CurrencyInfo> CurrencyInfos { get; init; } = [];

    /// <summary>Returns the value of the first info with this name, whatever its type. Throws if the value isn't a <typeparamref name="T"/>.</summary>
    public T GetInfo<T>(string infoName)
    {
        var found = CurrencyInfos.Find(info => info.Name == infoName) ?? throw new ArgumentException($"Currency info '{infoName}' not found.");
        return (T)found.Value!;
    }

    public CurrencyAmount OfAmount(double amount) => CurrencyAmount.Make(amount, this);

    public override string ToString() => Name;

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
