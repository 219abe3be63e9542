using Stagix;
using Varnolo.Core.Services;
using Varnolo.Tracking;

namespace Varnolo.Debug.Logs;

/// <summary>Shows developers what went wrong during the start and was not handed over then.</summary>
internal sealed partial class InitialisationExceptionsLogger() : BaseService(autoInitialize: true)
{
    private static readonly TimeSpan Delay = TimeSpan.FromSeconds(1);

    private readonly CancellationTokenSource _end = new();

    [Injected] private partial ExceptionsStore ExceptionsStore { get; }
    [Injected] private partial ICrashReporter CrashReporter { get; }

    public void CheckAndLogInitialisationExceptions(DebugScreenLogger debugScreen)
    {
        if (ExceptionsStore.StoredExceptions is not { Count: > 0 } exceptions) return;
        debugScreen.Manager?.IsVisibleOnStart = true;
        foreach (var exception in exceptions)
        {
            Log.Error($"{exception.GetType().FullName}: {exception.Message}");
            CrashReporter.LogException(exception);
        }
    }

    public override void Dispose()
    {
        _end.Cancel();
        base.Dispose();
    }

    /// <summary>Nobody waits for it: the loader still has its chance to hand them over.</summary>
    protected override Task OnInitialize()
    {
        LookLater();
        return Task.CompletedTask;
    }

    private async void LookLater()
    {
        await Task.Delay(Delay, _end.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
        if (_end.IsCancellationRequested) return;
        if (Stage.Current.Scenes.FindFirst<DebugScreenLogger>() is { IsAttached: true } screen)
        {
            CheckAndLogInitialisationExceptions(screen);
            return;
        }
        DebugScreenLogger.OnDebugScreenAttached += CheckAndLogInitialisationExceptions;
        Own(new Subscription(() => DebugScreenLogger.OnDebugScreenAttached -= CheckAndLogInitialisationExceptions));
    }
}
