namespace Varnolo.Tracking;

/// <summary>One thing that a direct report tells: a text, a whole number or a real one. A pair of name and value becomes one by itself.</summary>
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

/// <summary>The one place where parameters are made.</summary>
internal static class ParameterProducer
{
    /// <summary>Stands where there is no text.</summary>
    public const string EmptyString = "null";

    public static AnalyticsParameter Create(string id, string? value) => new(id, string.IsNullOrEmpty(value) ? EmptyString : value);
    public static AnalyticsParameter Create(string id, long value) => new(id, value);
    public static AnalyticsParameter Create(string id, double value) => new(id, value);
    public static AnalyticsParameter Create(string id, bool value) => new(id, value ? 1L : 0L);
}
