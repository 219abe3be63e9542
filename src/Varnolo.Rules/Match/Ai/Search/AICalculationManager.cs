using System.Diagnostics;

namespace Varnolo.Match.Ai.Search;

internal enum AICalculationStatus { Calculating, ThinkingTimeExpired, ManuallyCancelled }

/// <summary>Limits the time to think about one move. When the time is up, a search returns its results so far.</summary>
internal sealed class AICalculationManager(TimeSpan thinkingTimeout)
{
    private static readonly TimeSpan MinTimeout = TimeSpan.FromMilliseconds(1);

    private readonly long _startTimestamp = Stopwatch.GetTimestamp();
    private volatile bool _isCancelled;

    public TimeSpan ThinkingTimeout { get; } = thinkingTimeout < MinTimeout ? MinTimeout : thinkingTimeout;

    public TimeSpan Elapsed => Stopwatch.GetElapsedTime(_startTimestamp);

    public bool ShouldStopCalculating => _isCancelled || Elapsed >= ThinkingTimeout;

    public AICalculationStatus GetStatus()
    {
        if (_isCancelled) return AICalculationStatus.ManuallyCancelled;
        return ShouldStopCalculating ? AICalculationStatus.ThinkingTimeExpired : AICalculationStatus.Calculating;
    }

    public void Cancel() => _isCancelled = true;
}
