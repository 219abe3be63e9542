using Stagix;
using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.LiveOps.Events;
using Varnolo.Match.Session;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Results.Chests;
using Varnolo.Ui.Results.Stars;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.Ui.Menus;

/// <summary>Gives code without injected services access to parts of the interface, and connects live events to their shortcuts above the map.</summary>
public sealed partial class UIManager : Manager<UIManager>
{
    [Injected] private partial ILiveEventPopUpManager LiveEventPopUpManager { get; }
    [Injected] private partial IAccessPointManager AccessPointManager { get; }
    [Injected] private partial GachaManager GachaManager { get; }

    /// <summary>The root of all screens.</summary>
    public required Stagenode GameUI { get; init; }

    /// <summary>The node that contains the popups.</summary>
    public required Stagenode Popups { get; init; }

    /// <inheritdoc cref="Book.Test"/>
    public bool TestBooks { get; init; }

    /// <summary>The component that shows the opening of every chest.</summary>
    public GachaBoxOpenDisplay? GachaBoxOpenDisplay => Find<GachaBoxOpenDisplay>();

    public IEnumerable<AccessPointBase> AccessPoints => GameUI.AllBelow<AccessPointBase>(onlyActive: false);

    /// <summary>The targets for stars from the map: the star chest and the star tournament. Null for a target that doesn't exist.</summary>
    public IStarReceiver?[] StarReceivers => [Find<OrbBarView>(), AccessPoints.OfType<IStarReceiver>().FirstOrDefault()];

    public bool IsStarTutorialOn => GachaManager.IsStarTutorialOn;

    /// <summary>Returns the first visible popup of a type.</summary>
    public T? GetPopup<T>() where T : class => Popups.GetBelow<T>();

    /// <summary>
    /// Makes this instance available and connects live events to their shortcuts above the map. Called once, when the player's data has been loaded.
    /// </summary>
    public void Init()
    {
        Instance = this;
        Book.Test = TestBooks;
        LiveEventPopUpManager.OnThankYouClosed = AccessPointManager.UpdateAccessPoints;
        LiveEventPopUpManager.OnFirstTimeDisplayed = AccessPointManager.DisplayForFirstTime;
    }

    private T? Find<T>() where T : class => GameUI.GetBelow<T>(onlyActive: false);
}
