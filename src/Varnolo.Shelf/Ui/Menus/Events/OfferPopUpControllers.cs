using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Menus.Events;

/// <summary>Shows any variant of one kind of offer at once, for who tries offers out. Players meet them through <see cref="ILiveEventPopUpManager"/>.</summary>
public abstract partial class LiveEventPopUpController(LiveEventType type, PopupMenu popup) : StageletServiceReceiver
{
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial ILiveEventPopUpManager PopUps { get; }

    public LiveEventType Type => type;

    public bool IsPopUpActive => UIService.CurrentPopup == popup;

    public void ShowOfferPopUp(LiveEventEndDate liveEvent)
    {
        PopUps.SetCurrentLiveEvent(liveEvent);
        UIService.ShowPopup(popup);
    }

    public void HideOfferPopUp()
    {
        if (IsPopUpActive) UIService.GoBackPopup();
    }
}

public sealed class StarterPackOfferController() : LiveEventPopUpController(LiveEventType.StarterPack, PopupMenu.StarterPack);

public sealed class NoAdsPopUpController() : LiveEventPopUpController(LiveEventType.NoAds, PopupMenu.NoAds);

public sealed class InfiniteLivesPopUpController() : LiveEventPopUpController(LiveEventType.InfiniteLives, PopupMenu.InfiniteLives);
