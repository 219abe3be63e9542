using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Match.Online;
using Varnolo.Match.Online.Identity;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>Shown while the player waits for a friend, in their own room or while joining another one.</summary>
internal abstract partial class RoomMenu : OnlineMenu
{
    [Injected] protected partial IPwFService PwFService { get; }

    protected RoomMenu() => OnDismiss = () => PwFService.AskToCloseRoom();

    protected override bool IsWaiting => true;

    public override void Init()
    {
        base.Init();
        PwFService.SubscribeToMatchFound(() => GoOn(GameMenu.PvPMatchFound));
        PwFService.SubscribeToMatchCancel(() => GoOn(GameMenu.PwFHome));
    }

    /// <summary>Opens another menu, unless the player has already left this one.</summary>
    protected void GoOn(GameMenu menu)
    {
        var isAppearing = IsTransitioning && UIService.CurrentMenu == ViewType;
        if (IsShowing || isAppearing) UIService.GoToMenu(menu);
    }
}

/// <summary>The player's own room, with the code that a friend needs.</summary>
internal sealed partial class PwFRoomGenMatchmakingMenu : RoomMenu
{
    private SideButton _copy = null!;

    /// <summary>Whether the menu says that the connection is lost. The room stays open, in case the connection comes back.</summary>
    private bool _saysOffline;

    [Injected] private partial IPwFConfigProvider Config { get; }

    public override GameMenu ViewType => GameMenu.PwFRoomGenMatchmaking;

    private static bool IsOffline => ConnectionManager.Instance?.Connected == false;

    public override void Init()
    {
        base.Init();
        PwFService.OnRoomCodeReceived += UpdateRoomCode;
        Own(new Subscription(() => PwFService.OnRoomCodeReceived -= UpdateRoomCode));
    }

    protected override void UpdateView()
    {
        if (IsOffline != _saysOffline) Refresh();
    }

    protected override IEnumerable<Stagenode> Build() => [BuildLarge(middle: 968, BuildRoom())];

    private IEnumerable<Stagenode> BuildRoom()
    {
        var code = PwFService.RoomCode ?? "";
        var hasCode = code != "";
        var help = hasCode ? Phrases.FriendsShare : Phrases.FriendsGenerating;
        _saysOffline = IsOffline;
        if (_saysOffline) help = OnlineTrouble.Explain(Phrases.DuelReconnecting);
        _copy = new(Phrases.ButtonCopy, OnCopy) { IsInteractable = hasCode };
        yield return Grid.At("Panel", Grid.Margin, 440, 1000, 880, new Picture(SlabArt.Slab(ColorScheme.Hero, 64, 16)));
        yield return Grid.At("Title", 96, 492, 888, 128, new Label(Phrases.FriendsRoom, Typography.Bold(FontSize.Headline)) { Fit = TextFit.Shrink });
        yield return new CodeBox(Config.RoomCodeCharLimit) { IsReadOnly = true, Text = code }.In(Grid.Box(80, 680, 920, 184));
        yield return Grid.At("What to do", 96, 892, 888, 112, new Label(help, Typography.Text) { Fit = TextFit.WrapAndShrink });
        yield return _copy.In(Grid.Box(300, 1024, 480, 112));
        // The stones are in the middle until the countdown appears beside them.
        yield return new WaitingStones().In(Grid.Box(hasCode ? 232 : 396, 1180, 288, 100));
        if (hasCode) yield return new Countdown { TimeLeft = () => PwFService.RoomTimeLeft }.In(Grid.Box(568, 1194, 280, 88));
        yield return new SideButton(Phrases.FriendsClose, PwFService.AskToCloseRoom).In(Grid.Box(300, 1400, 480, 96));
    }

    private void UpdateRoomCode()
    {
        if (UIService.CurrentMenu == ViewType) Refresh();
    }

    private void OnCopy()
    {
        Stage.Input.Clipboard.Text = PwFService.RoomCode ?? "";
        _copy.Text = Phrases.ButtonCopied;
    }
}

/// <summary>Shown while the player joins a friend's room, or a rematch with the last opponent.</summary>
internal sealed class PwFJoinMatchmakingMenu : RoomMenu
{
    public override GameMenu ViewType => GameMenu.PwFJoinMatchmaking;

    protected override IEnumerable<Stagenode> Build() =>
    [
        BuildLarge(
            middle: 908,
            Grid.At("Panel", Grid.Margin, 560, 1000, 520, new Picture(SlabArt.Slab(ColorScheme.Hero, 64, 16))),
            Grid.At("Title", 96, 616, 888, 128, new Label(Phrases.FriendsJoining, Typography.Bold(FontSize.Title)) { Fit = TextFit.WrapAndShrink }),
            new WaitingStones().In(Grid.Box(396, 832, 288, 100)),
            new SideButton(Phrases.ButtonCancel, PwFService.AskToCloseRoom).In(Grid.Box(340, 1160, 400, 96))),
    ];
}
