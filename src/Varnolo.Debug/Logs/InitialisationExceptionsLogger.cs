/*
 * Writes the exceptions left in ExceptionsStore to the log and the crash reporter, one second
 * after initialization. If a connected log screen exists by then, it reports at once; otherwise it
 * waits for OnDebugScreenAttached. Disposal cancels the wait.
 */
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Tracking;

namespace Varnolo.Debug.Logs;

/// <summary>Shows developers the start-up exceptions that the loader hasn't handled.</summary>
internal sealed partial class InitialisationExceptionsLogger() : BaseService(autoInitialize: true)
{
    private static readonly TimeSpan Delay = TimeSpan.FromSeconds(1);

    private readonly CancellationTokenSource _cancellation = new();

    [Injected] private partial ExceptionsStore ExceptionsStore { get; }
    [Injected] private partial ICrashReporter CrashReporter { get; }

    public void CheckAndLogInitialisationExceptions(DebugScreenLogger debugScreen)
    {
        if (ExceptionsStore.StoredExceptions is not { Count: > 0 } exceptions) return;
        debugScreen.Manager?.IsVisibleOnStart = true;
        foreach (var exception in exceptions)
        {
            // Reaches the debug screen through the logger, which is why the screen must be
            // attached before this method runs.
            Log.Error($"{exception.GetType().FullName}: {exception.Message}");
            CrashReporter.LogException(exception);
        }
    }

    public override void Dispose()
    {
        // Cancelled before the base is disposed, so that a pending CheckLater stops at its check.
        _cancellation.Cancel();
        base.Dispose();
    }

    /// <summary>Returns immediately and checks for exceptions later, so that the loader can handle them first.</summary>
    protected override Task OnInitialize()
    {
        CheckLater();
        return Task.CompletedTask;
    }

    private async void CheckLater()
    {
        // Cancellation ends this wait without an exception, so it must be checked next. The rest
        // continues on the captured context because it searches the scenes.
        await Task.Delay(Delay, _cancellation.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
        if (_cancellation.IsCancellationRequested) return;
        if (Stage.Current.Scenes.FindFirst<DebugScreenLogger>() is { IsAttached: true } screen)
        {
            CheckAndLogInitialisationExceptions(screen);
            return;
        }
        DebugScreenLogger.OnDebugScreenAttached += CheckAndLogInitialisationExceptions;
        // The event is static and would otherwise keep this service referenced.
        Own(new Subscription(() => DebugScreenLogger.OnDebugScreenAttached -= CheckAndLogInitialisationExceptions));
    }
}
