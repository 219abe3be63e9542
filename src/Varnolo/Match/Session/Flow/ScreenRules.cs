using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.LiveOps.Events;
using Varnolo.Players.Profiles;
using Varnolo.Players;
using Varnolo.Save.Providers;
using Varnolo.Ui.Navigation;

namespace Varnolo.Match.Session.Flow;

/// <summary>How one menu leads to another, and the news that wait for the player on the map.</summary>
internal sealed partial class ScreenRules() : BaseService(autoInitialize: false)
{
    /// <summary>What opens at a level, and the switch that must be on.</summary>
    private static readonly (PopupMenu Popup, string Switch, string Level)[] Unlocks =
    [
        (PopupMenu.PwfUnlock, "playWithFriendsEnable", "playWithFriendsUnlock"),
        (PopupMenu.PvpUnlock, "pvpEnable", "pvpUnlocked"),
    ];

    [Injected] private partial UIService UIService { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial IProgressDataProvider Progress { get; }
    [Injected] private partial IAvatarConfigProvider Avatars { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial INextLevelProvider NextLevelProvider { get; }
    [Injected] private partial ILiveEventPopUpManager LiveEventPopUpManager { get; }

    /// <summary>Raised when the player is about to hear that something has opened.</summary>
    public event Action? UnlocksFound;

    public bool IsOpeningNow(PopupMenu popup) => Array.Exists(Unlocks, unlock =>
        unlock.Popup == popup && Features.GetFeatureState(unlock.Switch) && NextLevelProvider.NextLevel == Features.GetFeatureNumber(unlock.Level));

    /// <summary>Popups that tell of what has just opened and that the player has not seen yet.</summary>
    public List<PopupMenu> FindUnlocks()
    {
        List<PopupMenu> found = [.. from unlock in Unlocks where IsOpeningNow(unlock.Popup) && !Progress.IsBoardRuleTutorialCompleted(unlock.Level) select unlock.Popup];
        if (found.Count > 0) UnlocksFound?.Invoke();
        return found;
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(Features.Initialize(), Avatars.Initialize(), CharacterManager.Initialize(), Progress.Initialize(), NextLevelProvider.Initialize());
        UIService.RegisterMenuTransitionMutator(ApplyMenuTransitionRules);
        UIService.RegisterPopupQueueMutator(PopulatePopupQueue);
        UIService.OnMenuChanged += menu => UIService.SetAccessPoints(menu == GameMenu.Saga ? AccessPointViewState.Show : AccessPointViewState.None);
        UIService.OnPopupShown += KeepAsSeen;
    }

    /// <summary>The map lies to the left of what leads on from it, whatever was asked for.</summary>
    private static bool ApplyMenuTransitionRules(GameMenu menu, ref MenuBackground background, ref ViewTransition transition, GameMenu currentMenu)
    {
        // The board stands behind the menus, and their background would hide it.
        background = menu is GameMenu.Saga or GameMenu.Board ? MenuBackground.None : MenuBackground.Wood;
        transition = currentMenu == GameMenu.Store
            || (menu == GameMenu.Saga ? currentMenu == GameMenu.Pvp : menu is GameMenu.PwFHome or GameMenu.Board or GameMenu.Customization)
            ? ViewTransition.SlideRight : ViewTransition.SlideLeft;
        return true;
    }

    private bool PopulatePopupQueue(GameMenu menu, List<PopupMenu> popups)
    {
        if (menu == GameMenu.Saga && Avatars.IsValid && NextLevelProvider.NextLevel >= Avatars.TutorialUnlockLevel && !CharacterManager.Player.HasMigrationTag(PlayerProfile.HasFaceTag)) popups.Add(PopupMenu.AvatarSetup);
        if (menu == GameMenu.Saga) popups.AddRange(FindUnlocks());
        popups.AddRange(LiveEventPopUpManager.GetEligibleLiveEvent(menu));
        return true;
    }

    private void KeepAsSeen(PopupMenu popup)
    {
        if (Array.Find(Unlocks, unlock => unlock.Popup == popup).Level is { } key) Progress.PlayerCompletedABoardRuleTutorial(key);
    }
}
