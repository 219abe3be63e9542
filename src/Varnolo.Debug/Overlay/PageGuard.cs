using Varnolo.Core.Services;

namespace Varnolo.Debug.Overlay;

/// <summary>Stands before a page: hands it its services, and takes its place while one is missing or it has failed.</summary>
internal sealed class PageGuard(StageletServiceReceiver page)
{
    private ServicesConfigurationProvider? _source;
    private string[] _missing = [];
    private Exception? _failure;

    /// <summary>The game around the page may have begun anew, so this runs each time it opens.</summary>
    public void TakeServices()
    {
        var before = _missing;
        (_source, _missing) = (ServicesConfigurationProvider.Instance, GameServices.Fill(page));
        // Asked in every frame, it is told once.
        if (_missing.Length > 0 && !_missing.SequenceEqual(before)) Log.Info($"[{page.GetType().Name}] Missing now: {string.Join(", ", _missing)}");
    }

    public void OnFailed(Exception failure) => _failure = failure;

    /// <summary>Answers whether the page may draw itself; if not, it says why.</summary>
    public bool LetsDraw()
    {
        if (_missing.Length > 0 || _source != ServicesConfigurationProvider.Instance) TakeServices();
        if (_failure != null)
        {
            Gui.Bold("This screen has failed", Gui.Red);
            if (Gui.Button("Try again")) _failure = null;
            else Gui.Paragraph($"{_failure}");
            return false;
        }
        if (_missing.Length == 0) return true;
        Gui.Paragraph($"Missing now: {string.Join(", ", _missing)}");
        return false;
    }
}
