/*
 * Waits for the configs to initialise, then logs an error for each one whose baked baseline is out
 * of date. The check needs a log screen: it runs at once if an attached one is found. Otherwise it
 * runs whenever one attaches, until disposal ends the subscription.
 */
using Varnolo.Config;
using Varnolo.Core.Services;

namespace Varnolo.Debug;

/// <summary>Tells developers which shipped tables lag behind their remote baselines, and opens the debug overlay for it.</summary>
public sealed partial class RemoteConfigChecker() : BaseService(autoInitialize: false), IDisposable
{
    [Injected] private partial ConfigsInitializer ConfigsInitializer { get; }

    private bool _isDisposed;

    public void Dispose()
    {
        _isDisposed = true;
        DebugScreenLogger.OnDebugScreenAttached -= CheckConfigsAndShowLogger;
    }

    protected override async Task OnInitialize()
    {
        await ConfigsInitializer.Initialize();
        // Dispose may have run during the wait. Subscribing now would leave a handler that nothing
        // removes, and the static event would keep this object alive.
        if (_isDisposed) return;
        if (Stagix.Stage.Current.Scenes.FindFirst<DebugScreenLogger>() is { IsAttached: true } screen) CheckConfigsAndShowLogger(screen);
        else DebugScreenLogger.OnDebugScreenAttached += CheckConfigsAndShowLogger;
    }

    private void CheckConfigsAndShowLogger(DebugScreenLogger debugScreen)
    {
        var outdated = ConfigsInitializer.RemoteConfigs.Where(static config => !config.IsBakedBaselineDataUpToDate).ToArray();
        foreach (var config in outdated) Log.Error($"Remote Config: {config.ConfigTypeName} baseline is not up to date!");
        if (outdated.Length > 0) debugScreen.Manager.IsVisibleOnStart = true;
    }
}
