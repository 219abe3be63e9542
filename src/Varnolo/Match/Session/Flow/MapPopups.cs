using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Players.Powerups;
using Varnolo.Players.SaveGame;
using Varnolo.Save.Providers;
using Varnolo.Ui.Navigation;

namespace Varnolo.Match.Session.Flow;

/// <summary>
/// Chooses the popup that appears on the map automatically. There is only one after each level, so the others wait for later levels. Notices concern the
/// player: a reward, an unlocked feature or news. Invitations are to events and offers, and appear less often.
/// </summary>
internal sealed partial class MapPopups() : BaseService(autoInitialize: false)
{
    private const string LevelsSinceInvitationKey = "LEVELS_SINCE_INVITATION";
    private const int LevelsBetweenInvitations = 3;

    /// <summary>The number of attempts at a level after which a player counts as stuck.</summary>
    private const int AttemptsWhenStuck = 3;

    private static readonly Unlock[] Unlocks =
    [
        new(PopupMenu.PwfUnlock, Switch: "playWithFriendsEnable", LevelSetting: "playWithFriendsUnlock"),
        new(PopupMenu.PvpUnlock, Switch: "pvpEnable", LevelSetting: "pvpUnlocked"),
    ];

    [Injected] private partial UIService UIService { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial IProgressDataProvider Progress { get; }
    [Injected] private partial IAvatarConfigProvider Avatars { get; }
    [Injected] private partial IPowerUpsConfigProvider PowerUps { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial PlayerState PlayerState { get; }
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

    private static Stageprefs Prefs => Stage.Current.Prefs;

    /// <summary>
    /// The number of levels played since the last invitation or request to rate the game. It only counts up to the number that allows the next invitation,
    /// which new players have from the beginning. It's saved, so restarting the game doesn't bring up the next invitation earlier.
    /// </summary>
    private static int LevelsSinceInvitation
    {
        get => Prefs.GetInt(LevelsSinceInvitationKey, LevelsBetweenInvitations);
        set => Prefs.Set(LevelsSinceInvitationKey, Math.Min(value, LevelsBetweenInvitations));
    }

    /// <summary>Whether a boss's chest is waiting. It comes first, and needs no popup because it already draws attention to itself.</summary>
    private bool HasBossChest => PlayerState.GetChestState(PlayerState.NextBossChest) == ChestNodeState.Available;

    /// <summary>Shows the most important popup that is waiting. Called when the map is idle.</summary>
    /// <returns>Whether there was one.</returns>
    public bool ShowNextPopup()
    {
        if (_hasShownPopup) return false;
        if (FindNotice() is { } notice)
        {
            if (Array.Exists(Unlocks, unlock => unlock.Popup == notice)) UnlockAppearing?.Invoke();
            ShowAutomatically(notice);
            return true;
        }
        if (CanInvite() && FindInvitation() is [.., var invitation] popups)
        {
            _invitation = invitation;
            _hasShownPopup = true;
            UIService.ShowPopups(popups, clearStack: false);
            return true;
        }
        return false;
    }

    /// <summary>Shows the popups for all newly unlocked features at once. Used while there is no map yet.</summary>
    public void ShowUnlocks()
    {
        var unlocks = FindUnlocks();
        if (unlocks.Count == 0) return;
        UnlockAppearing?.Invoke();
        UIService.ShowPopups(unlocks, clearStack: false);
    }

    /// <summary>Returns the popups for newly unlocked features that the player has not seen yet.</summary>
    public List<PopupMenu> FindUnlocks() => [.. Unlocks.Where(IsNew).Select(static unlock => unlock.Popup)];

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
        UIService.OnPopupShown += MarkAsSeen;
    }

    private PopupMenu? FindNotice()
    {
        if (FindFirstAvailable(LiveEventPopUpManager.GetOutstandingRewards()) is { } reward) return reward;
        if (NeedsFace() && UIService.HasView(PopupMenu.AvatarSetup)) return PopupMenu.AvatarSetup;
        if (FindFirstAvailable(FindUnlocks()) is { } unlock) return unlock;
        if (FindFirstAvailable(LiveEventPopUpManager.GetNews()) is { } news) return news;
        if (!HasBossChest && HasNewBoost() && UIService.HasView(PopupMenu.BoosterIntro)) return PopupMenu.BoosterIntro;
        return null;
    }

    /// <summary>Returns the invitation that is due, after the popups that introduce it. Empty if there is none.</summary>
    private List<PopupMenu> FindInvitation() => [.. LiveEventPopUpManager.ChooseEvent().Where(UIService.HasView)];

    private PopupMenu? FindFirstAvailable(IReadOnlyList<PopupMenu> popups)
    {
        foreach (var popup in popups)
            if (UIService.HasView(popup)) return popup;
        return null;
    }

    /// <summary>Whether the player has reached the level for choosing a face and has not chosen one yet.</summary>
    private bool NeedsFace() => Avatars.IsValid && PlayerState.NextLevel >= Avatars.TutorialUnlockLevel && !CharacterManager.Player.HasFace;

    /// <summary>
    /// Whether there is a boost that the player has not been told about, because they closed the game while its chest was opening.
    /// </summary>
    private bool HasNewBoost() =>
        CharacterManager.Player.FindNewBoost() is { } boost && PlayerState.NextLevel >= PowerUps.GetPowerUpData(boost.ID).MinLevel;

    /// <summary>Whether the feature is unlocked, but the player hasn't seen its popup yet.</summary>
    private bool IsNew(Unlock unlock) =>
        Features.GetFeatureState(unlock.Switch)
        && PlayerState.NextLevel >= Features.GetFeatureNumber(unlock.LevelSetting)
        // Seen popups are saved in the same list as completed tutorials.
        && !Progress.IsBoardRuleTutorialCompleted(unlock.LevelSetting);

    private bool CanInvite() => !HasBossChest && LevelsSinceInvitation >= LevelsBetweenInvitations && !IsRatingNear();

    /// <summary>
    /// Whether the player will soon be asked to rate the game, which happens at certain levels. Invitations
    /// wait until after that. False for players who are stuck at an earlier level.
    /// </summary>
    private bool IsRatingNear()
    {
        if (RatingService == null || !Features.GetFeatureState("rateUsEnable")) return false;
        var isStuck = PlayerState.GetAttempts(PlayerState.NextLevel) >= AttemptsWhenStuck;
        if (isStuck) return false;
        var nextLevels = Enumerable.Range(PlayerState.NextLevel, LevelsBetweenInvitations - 1);
        return nextLevels.Any(RatingService.ShouldRequestReview);
    }

    /// <summary>Shows a popup. After that, no other one appears automatically until the player has played a level.</summary>
    private void ShowAutomatically(PopupMenu popup)
    {
        _hasShownPopup = true;
        UIService.ShowPopup(popup);
    }

    /// <summary>Called for every popup that appears, also for those that the player has opened.</summary>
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

    /// <summary>The popup for a feature that is unlocked at a certain level.</summary>
    /// <param name="Switch">The feature switch that must be on.</param>
    /// <param name="LevelSetting">The setting with the level. Its name is also saved once the player has seen the popup.</param>
    private sealed record Unlock(PopupMenu Popup, string Switch, string LevelSetting);
}
