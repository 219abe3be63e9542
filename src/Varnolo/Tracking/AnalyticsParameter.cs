namespace Varnolo.Tracking;

/// <summary>A parameter of an event: a string, an integer or a floating-point number. Pairs of a name and a value are converted implicitly.</summary>
public readonly record struct AnalyticsParameter
{
    internal AnalyticsParameter(string name, object value)
    {
        Name = name;
        Value = value;
    }

    public string Name { get; }

    /// <summary>A <see cref="string"/>, a <see cref="long"/> or a <see cref="double"/>.</summary>
    public object Value { get; }

    public static implicit operator AnalyticsParameter((string Id, string? Value) pair) => ParameterProducer.Create(pair.Id, pair.Value);
    public static implicit operator AnalyticsParameter((string Id, long Value) pair) => ParameterProducer.Create(pair.Id, pair.Value);
    public static implicit operator AnalyticsParameter((string Id, double Value) pair) => ParameterProducer.Create(pair.Id, pair.Value);
    public static implicit operator AnalyticsParameter((string Id, bool Value) pair) => ParameterProducer.Create(pair.Id, pair.Value);
}

/// <summary>Creates the parameters of reports.</summary>
internal static class ParameterProducer
{
    /// <summary>Reported instead of a null or empty string.</summary>
    public const string EmptyString = "null";

    public static AnalyticsParameter Create(string id, string? value) => new(id, string.IsNullOrEmpty(value) ? EmptyString : value);
    public static AnalyticsParameter Create(string id, long value) => new(id, value);
    public static AnalyticsParameter Create(string id, double value) => new(id, value);
    public static AnalyticsParameter Create(string id, bool value) => new(id, value ? 1L : 0L);
}
