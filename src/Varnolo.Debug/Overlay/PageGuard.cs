using Varnolo.Core.Services;

namespace Varnolo.Debug.Overlay;

/// <summary>Injects a page's services, and shows a message instead of the page if one is missing or the page has failed.</summary>
internal sealed class PageGuard(StageletServiceReceiver page)
{
    private ServicesConfigurationProvider? _provider;
    private string[] _missing = [];
    private Exception? _failure;

    /// <summary>Injects the game's current services. Called each time the page opens, because the game may have restarted with new ones.</summary>
    public void InjectServices()
    {
        var previouslyMissing = _missing;
        _provider = ServicesConfigurationProvider.Instance;
        _missing = GameServices.InjectServices(page);
        // This runs every frame while services are missing, so only changes are logged.
        if (_missing.Length > 0 && !_missing.SequenceEqual(previouslyMissing))
            Log.Info($"[{page.GetType().Name}] Missing services: {string.Join(", ", _missing)}");
    }

    public void OnFailed(Exception failure) => _failure = failure;

    /// <summary>If the page can't be drawn, draws the reason instead and returns true.</summary>
    public bool DrawProblem()
    {
        if (_missing.Length > 0 || _provider != ServicesConfigurationProvider.Instance) InjectServices();
        if (_failure != null)
        {
            Gui.Bold("This screen has failed", Gui.Red);
            if (Gui.Button("Try again")) _failure = null;
            else Gui.Paragraph($"{_failure}");
            return true;
        }
        if (_missing.Length == 0) return false;
        Gui.Paragraph($"Missing services: {string.Join(", ", _missing)}");
        return true;
    }
}
