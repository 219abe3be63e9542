using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Core.Services;
using Varnolo.Match.Online;
using Varnolo.Match.Session;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>Shows the two players of a match for three seconds. The blue side slides in from the left, the coral side from the right.</summary>
internal sealed partial class PvPMatchFoundMenu : OnlineMenu
{
    private const float SecondsToLaunch = 3, TransitionSeconds = 1;

    /// <summary>The width of both players side by side, with margins.</summary>
    private const float WideWidth = 2320;

    private static readonly Clip Strike = new(
        new(ClipProperty.Scale, new(new(0, 0), new(.3f, 0), new(.5f, 1.25f), new(.62f, 1))),
        new(ClipProperty.Rotation, new(new(0, -20), new(.3f, -20), new(.55f, 0))));

    /// <summary>When the first update ran, from which the time until the match starts is counted. Null before.</summary>
    private double? _shownSince;

    private bool _isLaunched;

    [Injected] private partial IPvPService PvPService { get; }
    [Injected] private partial OnlineStakes Stakes { get; }

    /// <summary>Ignores Escape. The player can't leave, because the opponent is already joining.</summary>
    public PvPMatchFoundMenu() => OnDismiss = static () => { };

    public override GameMenu ViewType => GameMenu.PvPMatchFound;

    protected override bool IsWaiting => true;

    public override void Init()
    {
        OnTransitionOnCompleted += TransitionToVersus;
        base.Init();
        PvPService.SubscribeToMatchFound(() =>
        {
            // These menus open this one themselves.
            if (UIService.CurrentMenu is GameMenu.PvPMatchMaking or GameMenu.PwFRoomGenMatchmaking or GameMenu.PwFJoinMatchmaking) return;
            if (UIService.CurrentMenu == GameMenu.Board)
            {
                PvPService.LeaveFoundMatch();
                return;
            }
            // Return to this menu, whatever the player has opened. The opponent was found before they cancelled, and is waiting for them.
            UIService.GoToMenu(ViewType);
        });
    }

    protected override void EnableView()
    {
        base.EnableView();
        _shownSince = null;
        _isLaunched = false;
        CloseNotices();
    }

    protected override void UpdateView()
    {
        if (_isLaunched) return;
        _shownSince ??= Stage.Clock.Time;
        if (Stage.Clock.Time - _shownSince < SecondsToLaunch) return;
        _isLaunched = true;
        CloseNotices();
        if (PvPService.LaunchPvPMatch()) return;
        var isWithFriend = PvPService.GetDuel().Parameters.Type == GameType.PwF;
        UIService.GoToMenu(isWithFriend ? GameMenu.PwFHome : GameMenu.Pvp);
    }

    protected override IEnumerable<Stagenode> Build()
    {
        var duel = PvPService.GetDuel();
        var opponent = duel.OpponentProfile;
        var terms = duel.Parameters.Terms;
        var isOwnFirst = terms?.Player1 == Player.PlayerId;
        var ownBoosts = isOwnFirst ? terms?.Boosts1 : terms?.Boosts2;
        var opponentBoosts = isOwnFirst ? terms?.Boosts2 : terms?.Boosts1;
        var isRanked = duel.Parameters.Type == GameType.PvP;
        // Don't mirror this for right-to-left languages. In wide windows, the player must be on the same side as on the board.
        var sides = new Stagenode("Sides")
        {
            new PvPVersusProfileSet(Player, ownBoosts, isRanked, FindOwnAvatar, FindScene).In(Rect.Around(0, 372, 1000, 520)),
        }.Fill();
        if (opponent != null)
            sides.Add(new PvPVersusProfileSet(opponent, opponentBoosts, isRanked, () => FindOpponentAvatar(opponent), FindScene)
                .In(Rect.Around(0, -372, 1000, 520)));
        sides.Add(new Stagenode("Versus", Rect.Around(0, 0, 320, 240))
        {
            new ClipPlayer(Strike) { PlaysOnEnable = true },
            new Label(Phrases.DuelVersus, Typography.Bold(FontSize.Prize)),
        });
        yield return BuildLarge(middle: 1020, WideWidth, sides);
        if (isRanked) yield return BuildLarge(middle: 1292, WideWidth, BuildStakes(opponent));
    }

    /// <summary>Closes everything that would cover the board, because the opponent doesn't wait.</summary>
    private void CloseNotices()
    {
        UIService.CloseAllPopups();
        Dialog.CloseAll();
        UIManager.Instance?.GachaBoxOpenDisplay?.CutShort();
    }

    private AvatarControl? FindOwnAvatar() => AvatarService.PlayerAvatarSet?.PlayerAvatar.AvatarControl;

    /// <summary>Returns the opponent's avatar, or null while another player's avatar is in its place.</summary>
    private AvatarControl? FindOpponentAvatar(Profile opponent) =>
        AvatarService.PlayerAvatarSet?.OpponentAvatar is { } slot && slot.HasAvatar(opponent) ? slot.AvatarControl : null;

    private SceneChange? FindScene() => AvatarService.PlayerAvatarSet?.Scene;

    private void TransitionToVersus()
    {
        if (AvatarService.PlayerAvatarSet != null && PvPService.GetDuel().OpponentProfile is { } opponent)
            AvatarService.TransitionToOpponentVersus(opponent, TransitionSeconds);
    }

    private Stagenode BuildStakes(Profile? opponent)
    {
        var (trophies, coins) = Stakes.PredictOutcome(isWon: true, opponent?.Trophies ?? 0, countsForTrophies: PvPService.GetDuel().PaysTrophies);
        var words = new Label(Phrases.DuelStakes(trophies, coins), Typography.Plain) { Fit = TextFit.Shrink };
        var stakes = Grid.At("At stake", 170, 1556, 740, 112, new Picture(SlabArt.Slab(ColorScheme.Frame, SlabArt.Pill, 8)));
        stakes.Add(new Stagenode("Words") { words }.Fill(40));
        return stakes;
    }
}
