namespace Varnolo.Ui.Match.Clocks;

/// <summary>Somebody who may know what time it is, at once or when asked.</summary>
internal interface TimeProvider
{
    bool IsTimeAvailable { get; }
    bool IsTimeAvailableToRetrieve { get; }
    DateTime Time { get; }

    /// <summary>Answers whether the time will be told.</summary>
    bool RetrieveTime(Action<DateTime> onTime);
}

/// <summary>The clock of this machine, in its own time zone.</summary>
internal sealed class SystemTimeProvider : TimeProvider
{
    public bool IsTimeAvailable => true;
    public bool IsTimeAvailableToRetrieve => true;
    public DateTime Time => GameClock.Now;

    public bool RetrieveTime(Action<DateTime> onTime)
    {
        onTime(Time);
        return true;
    }
}

/// <summary>Asks the first of several who knows.</summary>
internal sealed class TimeProviderSet(params TimeProvider[] timeProviders) : TimeProvider
{
    private readonly TimeProvider[] _timeProviders = [.. timeProviders];

    public bool IsTimeAvailable => Array.Exists(_timeProviders, static provider => provider.IsTimeAvailable);

    public bool IsTimeAvailableToRetrieve => Array.Exists(_timeProviders, static provider => provider.IsTimeAvailableToRetrieve);

    /// <summary>The first instant of all when nobody knows.</summary>
    public DateTime Time => Array.Find(_timeProviders, static provider => provider.IsTimeAvailable)?.Time ?? default;

    public static TimeProviderSet GetTimeProviderSet(TimeProvider first, params TimeProvider[] fallbacks) => new([first, .. fallbacks]);

    public bool RetrieveTime(Action<DateTime> onTime) =>
        Array.Find(_timeProviders, static provider => provider.IsTimeAvailableToRetrieve)?.RetrieveTime(onTime) == true;
}
