namespace Varnolo.Core.Timing;

public static class TaskFailures
{
    /// <summary>Logs the exception of a task that nobody awaits.</summary>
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
