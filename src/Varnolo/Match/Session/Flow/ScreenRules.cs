using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Games;
using Varnolo.Players;
using Varnolo.Players.Powerups;
using Varnolo.Players.SaveGame;
using Varnolo.Save.Providers;
using Varnolo.Ui.Navigation;

namespace Varnolo.Match.Session.Flow;

/// <summary>
/// Decides how menus follow one another, and which popup appears on the map automatically.
/// Only one appears after each level. The others wait for later levels.
/// </summary>
internal sealed partial class ScreenRules() : BaseService(autoInitialize: false)
{
    private const string LevelsSinceInvitationKey = "LEVELS_SINCE_INVITATION";
    private const int LevelsBetweenInvitations = 3;

    /// <summary>
    /// The popups for features that are unlocked at a level, with the feature switch that must be on and the name of the setting that contains the level.
    /// That name is also saved once the player has seen the popup.
    /// </summary>
    private static readonly (PopupMenu Popup, string Switch, string LevelSetting)[] Unlocks =
    [
        (PopupMenu.PwfUnlock, "playWithFriendsEnable", "playWithFriendsUnlock"),
        (PopupMenu.PvpUnlock, "pvpEnable", "pvpUnlocked"),
    ];

    [Injected] private partial UIService UIService { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial IProgressDataProvider Progress { get; }
    [Injected] private partial IAvatarConfigProvider Avatars { get; }
    [Injected] private partial IPowerUpsConfigProvider PowerUps { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial GameModeManager GameModeManager { get; }
    [Injected] private partial ILiveEventPopUpManager LiveEventPopUpManager { get; }
    [Injected] private partial IRatingService? RatingService { get; }

    /// <summary>Whether a popup has appeared automatically since the last level.</summary>
    private bool _hasShownPopup;

    /// <summary>
    /// The invitation that was chosen but has not been shown yet. If the player starts a level first, it doesn't count as shown.
    /// </summary>
    private PopupMenu _invitation;

    /// <summary>Raised before the popup for an unlocked feature appears.</summary>
    public event Action? UnlockAppearing;

    /// <summary>Whether the popup's feature is unlocked, but the player hasn't seen the popup yet.</summary>
    public bool IsNewlyUnlocked(PopupMenu popup) => Array.Exists(Unlocks, unlock =>
        unlock.Popup == popup
        && Features.GetFeatureState(unlock.Switch)
        && PlayerState.NextLevel >= Features.GetFeatureNumber(unlock.LevelSetting)
        && !HasSeenUnlock(unlock.LevelSetting));

    /// <summary>Shows the popups for all features that have been unlocked since the last one.</summary>
    public void ShowUnlocks()
    {
        var unlocks = FindUnlocks();
        if (unlocks.Count == 0) return;
        UnlockAppearing?.Invoke();
        UIService.ShowPopups(unlocks, clearStack: false);
    }

    /// <summary>
    /// Called when the map is idle. Shows the most important popup that is waiting: a reward,
    /// an unlocked feature, an invitation or an offer. Returns whether there was one.
    /// </summary>
    public bool ShowNextPopup()
    {
        if (_hasShownPopup) return false;
        if (FindNotice() is { } notice)
        {
            if (Array.Exists(Unlocks, unlock => unlock.Popup == notice)) UnlockAppearing?.Invoke();
            ShowAutomatically(notice);
            return true;
        }
        if (CanInvite && FindFirstAllowed(LiveEventPopUpManager.GetEligibleLiveEvent(GameMenu.Saga)) is { } invitation)
        {
            _invitation = invitation;
            ShowAutomatically(invitation);
            return true;
        }
        return false;
    }

    /// <summary>Called after each level, so that another popup may appear.</summary>
    public void CountLevel()
    {
        _hasShownPopup = false;
        LevelsSinceInvitation++;
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(
            Features.Initialize(), Avatars.Initialize(), PowerUps.Initialize(), CharacterManager.Initialize(), Progress.Initialize(), PlayerState.Initialize());
        UIService.RegisterMenuTransitionMutator(ApplyMenuTransitionRules);
        UIService.OnMenuChanged += menu => UIService.SetAccessPoints(menu == GameMenu.Saga ? AccessPointViewState.Show : AccessPointViewState.None);
        UIService.OnPopupShown += MarkAsSeen;
    }

    /// <summary>
    /// Called before a menu opens. Replaces the requested background and transition, and decides whether the menu may open.
    /// </summary>
    /// <returns>False if the menu may not open.</returns>
    private bool ApplyMenuTransitionRules(GameMenu menu, ref MenuBackground background, ref ViewTransition transition, GameMenu currentMenu)
    {
        // The board is behind the menus, so a background would hide it.
        background = menu is GameMenu.Saga or GameMenu.Board ? MenuBackground.None : MenuBackground.Wood;
        // SlideLeft stands for the direction of the navigation bar: if the new menu comes earlier there, the menu controller slides to the right instead.
        transition = AlwaysSlidesRight(from: currentMenu, to: menu) ? ViewTransition.SlideRight : ViewTransition.SlideLeft;
        // The player can't leave the board during a game, because no other menu leads back to it.
        var leavesBoard = menu is not (GameMenu.Board or GameMenu.GameOver);
        return !(leavesBoard && GameModeManager.IsInGame);
    }

    /// <summary>Whether this change of menus slides to the right, whatever the order of the menus in the navigation bar.</summary>
    private static bool AlwaysSlidesRight(GameMenu from, GameMenu to)
    {
        if (from == GameMenu.Store) return true;
        if (to == GameMenu.Saga) return from == GameMenu.Pvp;
        return to is GameMenu.PwFHome or GameMenu.Board or GameMenu.Customization;
    }

    private static Stageprefs Prefs => Stage.Current.Prefs;

    /// <summary>
    /// The number of levels played since the last invitation, offer or request to rate the game. It is saved, so restarting the game doesn't bring up the
    /// next popup earlier. Counting stops at the required number, with which new players start, so that they can be invited immediately.
    /// </summary>
    private static int LevelsSinceInvitation
    {
        get => Prefs.GetInt(LevelsSinceInvitationKey, LevelsBetweenInvitations);
        set => Prefs.Set(LevelsSinceInvitationKey, Math.Min(value, LevelsBetweenInvitations));
    }

    /// <summary>Whether the player has reached the level for choosing a face and has not chosen one yet.</summary>
    private bool IsFaceless =>
        Avatars.IsValid && PlayerState.NextLevel >= Avatars.TutorialUnlockLevel && !CharacterManager.Player.HasFace;

    /// <summary>
    /// Whether there is a boost that the player has not been told about, because they closed the game while its chest was opening.
    /// </summary>
    private bool HasNewBoost =>
        CharacterManager.Player.FindNewBoost() is { } boost && PlayerState.NextLevel >= PowerUps.GetPowerUpData(boost.ID).MinLevel;

    /// <summary>
    /// Whether the player will soon be asked to rate the game, which happens at certain levels. Other
    /// popups wait until after that. False for players who are stuck at an earlier level.
    /// </summary>
    private bool IsRatingNear
    {
        get
        {
            if (RatingService == null || !Features.GetFeatureState("rateUsEnable")) return false;
            var isStuck = PlayerState.GetAttempts(PlayerState.NextLevel) >= LevelsBetweenInvitations;
            if (isStuck) return false;
            var nextLevels = Enumerable.Range(PlayerState.NextLevel, LevelsBetweenInvitations - 1);
            return nextLevels.Any(RatingService.ShouldRequestReview);
        }
    }

    /// <summary>Whether a boss's chest is waiting. It comes first, and needs no popup because it already draws attention to itself.</summary>
    private bool HasBossChest => PlayerState.GetChestState(PlayerState.NextBossChest) == ChestNodeState.Available;

    /// <summary>Whether the player may be invited to an event or an offer now.</summary>
    private bool CanInvite => !HasBossChest && LevelsSinceInvitation >= LevelsBetweenInvitations && !IsRatingNear;

    /// <summary>Returns the most important popup about something that concerns the player: a reward, an unlocked feature or news.</summary>
    private PopupMenu? FindNotice()
    {
        if (FindFirstAllowed(LiveEventPopUpManager.GetOutstandingRewards()) is { } reward) return reward;
        if (IsFaceless && UIService.HasView(PopupMenu.AvatarSetup)) return PopupMenu.AvatarSetup;
        if (FindFirstAllowed(FindUnlocks()) is { } unlock) return unlock;
        if (FindFirstAllowed(LiveEventPopUpManager.GetNews()) is { } news) return news;
        if (!HasBossChest && HasNewBoost && UIService.HasView(PopupMenu.BoosterIntro)) return PopupMenu.BoosterIntro;
        return null;
    }

    /// <summary>Returns the popups for newly unlocked features that the player has not seen yet.</summary>
    private List<PopupMenu> FindUnlocks() => [.. from unlock in Unlocks where IsNewlyUnlocked(unlock.Popup) select unlock.Popup];

    /// <summary>Seen popups are saved in the same list as completed tutorials.</summary>
    private bool HasSeenUnlock(string levelSetting) => Progress.IsBoardRuleTutorialCompleted(levelSetting);

    /// <summary>Shows a popup. After that, no other one appears automatically until the player has played a level.</summary>
    private void ShowAutomatically(PopupMenu popup)
    {
        _hasShownPopup = true;
        UIService.ShowPopup(popup);
    }

    private PopupMenu? FindFirstAllowed(IReadOnlyList<PopupMenu> popups)
    {
        foreach (var popup in popups)
            if (UIService.HasView(popup)) return popup;
        return null;
    }

    private void MarkAsSeen(PopupMenu popup)
    {
        if (popup == PopupMenu.RateUs || popup == _invitation)
        {
            LevelsSinceInvitation = 0;
            _invitation = PopupMenu.None;
        }
        foreach (var unlock in Unlocks)
            if (unlock.Popup == popup) Progress.PlayerCompletedABoardRuleTutorial(unlock.LevelSetting);
    }
}
