using System.Globalization;

namespace Varnolo.Tracking;

/// <summary>The parameters of an event: strings, numbers, booleans or null, in insertion order.</summary>
public sealed class ParameterMap : OrderedDictionary<string, object?>
{
    public ParameterMap() { }

    public ParameterMap(ParameterMap original) : base(original) { }

    /// <summary>Formats a value for reports, independently of the machine's language.</summary>
    public static string? Format(object? value) => Convert.ToString(value, CultureInfo.InvariantCulture);
}

/// <summary>An event to report, with its name and parameters.</summary>
public abstract class AnalyticEvent
{
    protected AnalyticEvent(string eventName, ParameterMap? parameters = null)
    {
        EventName = eventName;
        Parameters = parameters ?? [];
    }

    public string EventName { get; }
    public ParameterMap Parameters { get; }

    /// <summary>Whether the player's data must still be added when the event is sent, because it wasn't loaded when the event was raised.</summary>
    internal bool LacksPlayerData { get; set; }

    public virtual string ToSingleString() =>
        string.Join('_', Parameters.Select(static parameter => $"{parameter.Key}_{ParameterMap.Format(parameter.Value)}").Prepend(EventName));
}
