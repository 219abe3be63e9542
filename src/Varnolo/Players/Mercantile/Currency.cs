using Stagix;

namespace Varnolo.Players.Mercantile;

/// <summary>A currency, such as gems or coins. Lives are one too.</summary>
/// <param name="name">The name used in messages.</param>
public sealed partial class Currency(string id, string name) : Stageasset
{
    /// <summary>Whether amounts can be fractions or only whole numbers. The game itself uses <see cref="HasFractions"/> instead.</summary>
    public enum Discretion { Float = 0, Integer = 1 }

    public string ID { get; } = id;
    public string Name { get; } = name;

    /// <summary>Whether players can have a part of one, as in 2.5. The game's own currencies are all whole.</summary>
    public bool HasFractions { get; init; }

    /// <summary>The singular and the plural of the currency's name, for texts with an amount.</summary>
    public string SingularDescriptor { get; init; } = name;
    public string PluralDescriptor { get; init; } = name + "s";

    public CurrencyAmount OfAmount(double amount) => CurrencyAmount.Make(amount, this);

    public override string ToString() => Name;
}
