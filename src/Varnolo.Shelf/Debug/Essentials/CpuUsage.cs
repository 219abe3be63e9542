namespace Varnolo.Debug.Essentials;

/// <summary>Measures the fraction of the total processor time that the program has used since the previous call.</summary>
internal static class CpuUsage
{
    private static long _lastCallTime = Environment.TickCount64;
    private static TimeSpan _lastProcessorTime;

    public static float GetUsage()
    {
        var now = Environment.TickCount64;
        var processorTime = Environment.CpuUsage.TotalTime;
        var usedMilliseconds = (processorTime - _lastProcessorTime).TotalMilliseconds;
        var availableMilliseconds = (now - _lastCallTime) * Environment.ProcessorCount;
        _lastCallTime = now;
        _lastProcessorTime = processorTime;
        return availableMilliseconds <= 0 ? 0 : (float)(usedMilliseconds / availableMilliseconds);
    }
}
