namespace Varnolo.Players.Mercantile;

/// <summary>An amount of a currency. Amounts of different currencies can't be added or compared.</summary>
public record struct CurrencyAmount
{
    /// <summary>The exact result of a calculation: half of 5 gems is 2.5, although there are only whole gems. Sums and comparisons use it.</summary>
    private readonly double _exact;

    private CurrencyAmount(double exact, Currency? currency)
    {
        _exact = exact;
        Currency = currency;
    }

    public Currency? Currency { get; set; }

    /// <summary>How much a player can get or pay: 2 for 2.5 gems. Only currencies with fractions keep the fraction. This is the value to use.</summary>
    public readonly double Units => Currency is { HasFractions: false } ? Math.Truncate(_exact) : _exact;

    // The exact amount in other types. The last two are always whole numbers.
    public readonly float FloatValue => (float)_exact;
    public readonly long LongValue => (long)_exact;
    public readonly int IntValue => (int)_exact;

    public static CurrencyAmount Make(double value, Currency currency) =>
        new(currency.HasFractions ? value : (int)value, currency);

    public static CurrencyAmount operator +(CurrencyAmount a, CurrencyAmount b) =>
        a.Currency == b.Currency ? new(a._exact + b._exact, a.Currency) : throw CurrencyMismatch($"add currency {b.Currency} and {a.Currency}");

    public static CurrencyAmount operator -(CurrencyAmount a, CurrencyAmount b) =>
        a.Currency == b.Currency ? new(a._exact - b._exact, a.Currency) : throw CurrencyMismatch($"subtract currency {b.Currency} from {a.Currency}");

    public static CurrencyAmount operator *(CurrencyAmount a, float multiplier) => new(a._exact * multiplier, a.Currency);

    public static bool operator >(CurrencyAmount a, CurrencyAmount b) => Compare(a, b) > 0;
    public static bool operator <(CurrencyAmount a, CurrencyAmount b) => Compare(a, b) < 0;
    public static bool operator >=(CurrencyAmount a, CurrencyAmount b) => Compare(a, b) >= 0;
    public static bool operator <=(CurrencyAmount a, CurrencyAmount b) => Compare(a, b) <= 0;

    /// <summary>Returns the amount without its fraction, or unchanged if the currency has fractions.</summary>
    internal readonly CurrencyAmount Truncate() => new(Units, Currency);

    public override readonly string ToString() => IntValue.ToString("N0");

    /// <summary>Truncates this amount itself, and returns its <see cref="Units"/>.</summary>
    public double Value
    {
        get
        {
            this = Truncate();
            return Units;
        }
    }

    private static int Compare(CurrencyAmount a, CurrencyAmount b) =>
        a.Currency == b.Currency ? a._exact.CompareTo(b._exact) : throw CurrencyMismatch($"compare currency {b.Currency} with {a.Currency}");

    private static InvalidOperationException CurrencyMismatch(string attempt) => new($"Attempt to {attempt}");
}
