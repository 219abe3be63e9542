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
/// How one menu leads to another, and what comes to the player on the map without being asked: one thing at a time, and
/// after a level only one. What had no turn comes after a later one.
/// </summary>
internal sealed partial class ScreenRules() : BaseService(autoInitialize: false)
{
    /// <summary>
    /// Played since the last invitation or offer, or since the player was asked how he likes the game. Kept, so that starting the game anew brings
    /// no other.
    /// </summary>
    private const string LevelsSinceInvitation = "LEVELS_SINCE_INVITATION";

    private const int LevelsBetweenInvitations = 3;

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
    [Injected] private partial IPowerUpsConfigProvider PowerUps { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial GameModeManager GameModeManager { get; }
    [Injected] private partial ILiveEventPopUpManager LiveEventPopUpManager { get; }
    [Injected] private partial IRatingService? RatingService { get; }

    private bool _hasGreeted;

    /// <summary>Chosen, but not seen yet: whoever goes on playing in that moment has not been invited.</summary>
    private PopupMenu _invitation;

    /// <summary>Raised when the player is about to hear that something has opened.</summary>
    public event Action? UnlocksFound;

    public bool IsOpeningNow(PopupMenu popup) => Array.Exists(Unlocks, unlock =>
        unlock.Popup == popup && Features.GetFeatureState(unlock.Switch) && PlayerState.NextLevel >= Features.GetFeatureNumber(unlock.Level)
        && !Progress.IsBoardRuleTutorialCompleted(unlock.Level));

    /// <summary>Popups that tell of what has just opened and that the player has not seen yet.</summary>
    public List<PopupMenu> FindUnlocks()
    {
        List<PopupMenu> found = [.. from unlock in Unlocks where IsOpeningNow(unlock.Popup) select unlock.Popup];
        if (found.Count > 0) UnlocksFound?.Invoke();
        return found;
    }

    /// <summary>
    /// The map has told everything and lies still. Shows what matters most of all that waits: a reward, what has opened, an
    /// invitation or an offer. Answers whether there was anything.
    /// </summary>
    public bool Greet()
    {
        if (_hasGreeted) return false;
        if (Find() is not { } popup) return false;
        _hasGreeted = true;
        UIService.ShowPopup(popup);
        return true;
    }

    /// <summary>A level was played, so something may come again.</summary>
    public void CountLevel()
    {
        _hasGreeted = false;
        Prefs.Set(LevelsSinceInvitation, Math.Min(LevelsBetweenInvitations, Prefs.GetInt(LevelsSinceInvitation, LevelsBetweenInvitations) + 1));
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(
            Features.Initialize(), Avatars.Initialize(), PowerUps.Initialize(), CharacterManager.Initialize(), Progress.Initialize(), PlayerState.Initialize());
        UIService.RegisterMenuTransitionMutator(ApplyMenuTransitionRules);
        UIService.OnMenuChanged += menu => UIService.SetAccessPoints(menu == GameMenu.Saga ? AccessPointViewState.Show : AccessPointViewState.None);
        UIService.OnPopupShown += KeepAsSeen;
    }

    /// <summary>
    /// The map lies to the left of what leads on from it, whatever was asked for. From a running game only its end leads on:
    /// from anywhere else there would be no way back to it.
    /// </summary>
    private bool ApplyMenuTransitionRules(GameMenu menu, ref MenuBackground background, ref ViewTransition transition, GameMenu currentMenu)
    {
        // The board stands behind the menus, and their background would hide it.
        background = menu is GameMenu.Saga or GameMenu.Board ? MenuBackground.None : MenuBackground.Wood;
        transition = currentMenu == GameMenu.Store
            || (menu == GameMenu.Saga ? currentMenu == GameMenu.Pvp : menu is GameMenu.PwFHome or GameMenu.Board or GameMenu.Customization)
            ? ViewTransition.SlideRight : ViewTransition.SlideLeft;
        return menu is GameMenu.Board or GameMenu.GameOver || !GameModeManager.IsInGame;
    }

    private static Stageprefs Prefs => Stage.Current.Prefs;

    /// <summary>Whether the player has come far enough to choose a face, and has not yet.</summary>
    private bool IsFaceless =>
        Avatars.IsValid && PlayerState.NextLevel >= Avatars.TutorialUnlockLevel && !CharacterManager.Player.HasFace;

    /// <summary>Who has closed the game while a chest with a new boost opened has yet to hear of it.</summary>
    private bool HasNewBoost =>
        CharacterManager.Player.FindNewBoost() is { } boost && PlayerState.NextLevel >= PowerUps.GetPowerUpData(boost.ID).MinLevel;

    /// <summary>That question has levels of its own, so the others make room for it. For who is held up before them it is far.</summary>
    private bool IsRatingNear => RatingService != null && Features.GetFeatureState("rateUsEnable")
        && PlayerState.GetAttempts(PlayerState.NextLevel) is not >= LevelsBetweenInvitations
        && Enumerable.Range(PlayerState.NextLevel, LevelsBetweenInvitations - 1).Any(RatingService.ShouldRequestReview);

    private PopupMenu? Find()
    {
        if (Choose(LiveEventPopUpManager.GetOutstandingRewards()) is { } reward) return reward;
        if (IsFaceless && UIService.CanShowPopup(PopupMenu.AvatarSetup)) return PopupMenu.AvatarSetup;
        if (Choose(FindUnlocks()) is { } unlock) return unlock;
        if (Choose(LiveEventPopUpManager.GetNews()) is { } news) return news;
        // First the boss's chest, which already calls.
        if (PlayerState.GetChestState(PlayerState.NextBossChest) == ChestNodeState.Available) return null;
        if (HasNewBoost && UIService.CanShowPopup(PopupMenu.BoosterIntro)) return PopupMenu.BoosterIntro;
        if (Prefs.GetInt(LevelsSinceInvitation, LevelsBetweenInvitations) < LevelsBetweenInvitations || IsRatingNear) return null;
        if (Choose(LiveEventPopUpManager.GetEligibleLiveEvent(GameMenu.Saga)) is not { } invitation) return null;
        return _invitation = invitation;

        PopupMenu? Choose(IReadOnlyList<PopupMenu> popups) => popups.Where(UIService.CanShowPopup).Select(static popup => (PopupMenu?)popup).FirstOrDefault();
    }

    private void KeepAsSeen(PopupMenu popup)
    {
        if (popup == PopupMenu.RateUs || popup == _invitation)
        {
            Prefs.Set(LevelsSinceInvitation, 0);
            _invitation = PopupMenu.None;
        }
        if (Array.Find(Unlocks, unlock => unlock.Popup == popup).Level is { } key) Progress.PlayerCompletedABoardRuleTutorial(key);
    }
}
