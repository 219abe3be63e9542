using Varnolo.Core.Timing;

namespace Varnolo.Debug.Qa;

/// <summary>
/// Logs the result and the duration of a test request to the cloud. It doesn't make the request itself: the test calls <see cref="LogIn"/> before it, and one
/// of the other methods after it.
/// </summary>
internal sealed class Session
{
    /// <summary>Logs the text of the request, which is always the same, and starts the stopwatch. Doesn't log anybody in.</summary>
    public void LogIn()
    {
        Log.Info("""{"carge":"test"}""");
        StopWatch.Start();
    }

    public void OnLoginSuccessful() => LogResult("Put successful");

    public void OnLoginFailed(Exception error)
    {
        Log.Error(error.Message);
        LogResult("Failed to put");
    }

    /// <summary>Logs the result, and the time since <see cref="LogIn"/>.</summary>
    private static void LogResult(string result)
    {
        Log.Info(result);
        StopWatch.Lap();
    }
}
