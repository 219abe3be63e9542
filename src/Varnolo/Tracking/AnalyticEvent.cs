using System.Globalization;

namespace Varnolo.Tracking;

/// <summary>What an event tells: texts, numbers, yes or no, or nothing, in the order in which they were first added.</summary>
public sealed class ParameterMap : OrderedDictionary<string, object?>
{
    public ParameterMap() { }

    public ParameterMap(ParameterMap original) : base(original) { }

    /// <summary>How a value reads in a report, whatever the language of the machine.</summary>
    public static string? Format(object? value) => Convert.ToString(value, CultureInfo.InvariantCulture);
}

/// <summary>Something that happened in the game, under the name by which reports know it.</summary>
public abstract class AnalyticEvent
{
    protected AnalyticEvent(string eventName, ParameterMap? parameters = null)
    {
        EventName = eventName;
        Parameters = parameters ?? [];
    }

    public string EventName { get; }
    public ParameterMap Parameters { get; }

    /// <summary>It was raised before the player's data were there, and gets them when it is sent.</summary>
    internal bool LacksDefaults { get; set; }

    public virtual string ToSingleString() =>
        string.Join('_', Parameters.Select(static parameter => $"{parameter.Key}_{ParameterMap.Format(parameter.Value)}").Prepend(EventName));
}
