namespace Varnolo.Core.Timing;

public static class TaskFailures
{
    /// <summary>For work that nobody waits for: it fails with a line in the log.</summary>
    public static async void LogFailure(this Task task, string message)
    {
        try
        {
            await task;
        }
        catch (Exception exception)
        {
            Log.Exception(exception, message);
        }
    }
}
