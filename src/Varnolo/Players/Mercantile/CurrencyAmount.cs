namespace Varnolo.Players.Mercantile;

/// <summary>An amount of a currency. Amounts of different currencies can't be added or compared.</summary>
/// <remarks>
/// Calculations with whole currencies may still produce fractions: half of 5 gems is 2.5. The fraction counts until somebody reads <see cref="Value"/>.
/// </remarks>
public record struct CurrencyAmount
{
    public static readonly CurrencyAmount Null;

    private double _value;

    private CurrencyAmount(double value, Currency? currency)
    {
        _value = value;
        Currency = currency;
    }

    public Currency? Currency { get; set; }

    /// <summary>The amount as a number. For a whole currency, reading it first removes the fraction from this amount.</summary>
    public double Value
    {
        get
        {
            if (Currency is { HasFractions: false }) _value = Math.Truncate(_value);
            return _value;
        }
    }

    public readonly string Descriptor => IntValue == 1 ? Currency!.SingularDescriptor : Currency!.PluralDescriptor;
    public readonly float FloatValue => (float)_value;
    public readonly long LongValue => (long)_value;
    public readonly int IntValue => (int)_value;

    public static CurrencyAmount Make(double value, Currency currency) =>
        new(currency.HasFractions ? value : (int)value, currency);

    public static CurrencyAmount operator +(CurrencyAmount a, CurrencyAmount b) =>
        a.Currency == b.Currency ? new(a._value + b._value, a.Currency) : throw CurrencyMismatch($"add currency {b.Currency} and {a.Currency}");

    public static CurrencyAmount operator -(CurrencyAmount a, CurrencyAmount b) =>
        a.Currency == b.Currency ? new(a._value - b._value, a.Currency) : throw CurrencyMismatch($"subtract currency {b.Currency} from {a.Currency}");

    public static CurrencyAmount operator *(CurrencyAmount a, float multiplier) => new(a._value * multiplier, a.Currency);

    public static bool operator >(CurrencyAmount a, CurrencyAmount b) => Compare(a, b) > 0;
    public static bool operator <(CurrencyAmount a, CurrencyAmount b) => Compare(a, b) < 0;
    public static bool operator >=(CurrencyAmount a, CurrencyAmount b) => Compare(a, b) >= 0;
    public static bool operator <=(CurrencyAmount a, CurrencyAmount b) => Compare(a, b) <= 0;

    public override readonly string ToString() => IntValue.ToString("N0");

    private static int Compare(CurrencyAmount a, CurrencyAmount b) =>
        a.Currency == b.Currency ? a._value.CompareTo(b._value) : throw CurrencyMismatch($"compare currency {b.Currency} with {a.Currency}");

    private static InvalidOperationException CurrencyMismatch(string attempt) => new($"Attempt to {attempt}");
}
