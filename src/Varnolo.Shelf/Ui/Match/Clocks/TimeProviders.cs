namespace Varnolo.Ui.Match.Clocks;

/// <summary>
/// A source of the current time. It can know the time already, like this machine's clock, or request it, for example from a server. This isn't the system's
/// TimeProvider.
/// </summary>
internal interface TimeProvider
{
    /// <summary>Whether the source already knows the <see cref="Time"/>.</summary>
    bool IsTimeAvailable { get; }

    DateTime Time { get; }

    /// <summary>Whether the source can request the time with <see cref="RetrieveTime"/>.</summary>
    bool IsTimeAvailableToRetrieve { get; }

    /// <summary>Requests the time, and passes it to the callback when it arrives. Returns false if that isn't possible.</summary>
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
