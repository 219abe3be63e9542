using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Flow;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;

namespace Varnolo.Ui.Map;

/// <summary>
/// Shows news and popups on the map by itself while nothing else is happening there. News comes first. A popup follows at most once each time that the map is
/// opened.
/// </summary>
internal sealed partial class IdleMap() : BaseService(autoInitialize: false)
{
    private const float SecondsBeforePopup = .8f;

    [Injected] private partial HomeNews News { get; }
    [Injected] private partial MapPopups Popups { get; }
    [Injected] private partial NextLevelOpener NextLevelOpener { get; }

    /// <summary>When the news on screen will be over.</summary>
    private double _newsEnd;

    /// <summary>When the map will have been idle for long enough to show a popup.</summary>
    private double _popupTime;

    private bool _isPopupDue;

    private static double Now => Stage.Current.Clock.UnscaledTime;

    /// <summary>Called when the map is opened.</summary>
    public void Begin()
    {
        _isPopupDue = true;
        NextLevelOpener.Cancel();
    }

    public void DelayPopup() => _popupTime = Now + SecondsBeforePopup;

    /// <summary>Called in every frame.</summary>
    /// <param name="isBusy">Whether something is happening on the map or in front of it.</param>
    public void Update(bool isBusy)
    {
        if (isBusy || Now < _newsEnd) DelayPopup();
        else if (News.TryShow(out var seconds)) _newsEnd = Now + seconds;
        else if (_isPopupDue && Now >= _popupTime) ShowPopup();
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    private void ShowPopup()
    {
        _isPopupDue = false;
        // Don't cover a dialog. The popup of the next level is the least important one.
        if (!Dialog.IsOpen && !Popups.ShowNextPopup()) NextLevelOpener.Open();
    }
}
