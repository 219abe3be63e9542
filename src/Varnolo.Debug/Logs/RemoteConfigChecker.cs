using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;

namespace Varnolo.Debug.Logs;

/// <summary>Logs an error for each shipped table that is older than the one that remote changes apply to, and opens the debug overlay to show it.</summary>
internal sealed partial class RemoteConfigChecker() : BaseService(autoInitialize: true)
{
    [Injected] private partial ConfigsInitializer ConfigsInitializer { get; }

    private IRemoteConfig[] _outdated = [];
    private bool _isDisposed;

    public override void Dispose()
    {
        _isDisposed = true;
        base.Dispose();
    }

    protected override async Task OnInitialize()
    {
        await ConfigsInitializer.Initialize();
        // Don't check on the main thread, because reading the shipped tables again takes too long.
        _outdated = await Task.Run(() => ConfigsInitializer.RemoteConfigs.Where(static config => !config.IsBakedBaselineDataUpToDate).ToArray());
        if (_isDisposed) return;
        if (Stage.Current.Scenes.FindFirst<DebugScreenLogger>() is { IsAttached: true } screen)
        {
            CheckConfigsAndShowLogger(screen);
            return;
        }
        DebugScreenLogger.OnDebugScreenAttached += CheckConfigsAndShowLogger;
        Own(new Subscription(() => DebugScreenLogger.OnDebugScreenAttached -= CheckConfigsAndShowLogger));
    }

    private void CheckConfigsAndShowLogger(DebugScreenLogger debugScreen)
    {
        foreach (var config in _outdated) Log.Error($"Remote Config: {config.ConfigTypeName} baseline is not up to date!");
        if (_outdated.Length > 0) debugScreen.Manager?.IsVisibleOnStart = true;
    }
}
