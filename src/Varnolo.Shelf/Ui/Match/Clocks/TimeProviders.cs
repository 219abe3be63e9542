namespace Varnolo.Ui.Match.Clocks;

// There are two ways to get the time: Time is known at once, as on this machine, and RetrieveTime sends a request, for example to a server. A source can
// support either or both, and two properties say which of them work at the moment.

/// <summary>A source of the current time. It has nothing to do with the system's TimeProvider.</summary>
internal interface TimeProvider
{
    /// <summary>Whether <see cref="Time"/> is known.</summary>
    bool IsTimeAvailable { get; }

    DateTime Time { get; }

    /// <summary>Whether <see cref="RetrieveTime"/> can request the time.</summary>
    bool IsTimeAvailableToRetrieve { get; }

    /// <summary>Requests the time. Returns whether the callback will be called.</summary>
    bool RetrieveTime(Action<DateTime> onTime);
}

/// <summary>This machine's clock, in the local time zone.</summary>
internal sealed class SystemTimeProvider : TimeProvider
{
    public bool IsTimeAvailable => true;
    public DateTime Time => GameClock.Now;
    public bool IsTimeAvailableToRetrieve => true;

    public bool RetrieveTime(Action<DateTime> onTime)
    {
        onTime(Time);
        return true;
    }
}

/// <summary>Combines several time sources, and uses the first available one.</summary>
internal sealed class TimeProviderSet(params TimeProvider[] timeProviders) : TimeProvider
{
    private readonly TimeProvider[] _timeProviders = [.. timeProviders];

    public bool IsTimeAvailable => Array.Exists(_timeProviders, static provider => provider.IsTimeAvailable);

    public bool IsTimeAvailableToRetrieve => Array.Exists(_timeProviders, static provider => provider.IsTimeAvailableToRetrieve);

    /// <summary>The current time, or the earliest possible date if no source is available.</summary>
    public DateTime Time => Array.Find(_timeProviders, static provider => provider.IsTimeAvailable)?.Time ?? default;

    public static TimeProviderSet GetTimeProviderSet(TimeProvider first, params TimeProvider[] fallbacks) => new([first, .. fallbacks]);

    public bool RetrieveTime(Action<DateTime> onTime) =>
        Array.Find(_timeProviders, static provider => provider.IsTimeAvailableToRetrieve)?.RetrieveTime(onTime) == true;
}
