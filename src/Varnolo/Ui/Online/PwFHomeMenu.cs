using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Match.Online;
using Varnolo.Match.Online.Identity;
using Varnolo.Online;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Popups;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>The menu for playing with a friend. The player can create a room, or enter the code of their friend's room.</summary>
internal sealed partial class PwFHomeMenu : OnlineMenu
{
    /// <summary>For each face that the player can have, a picture of it next to a friend's. Each is created when it's first needed.</summary>
    private static readonly SpriteSet<Sprite> PicturesByFace = new(PairWithFriend);

    /// <summary>A picture of the player's current face next to a friend's.</summary>
    internal static Sprite TwoFaces => PicturesByFace[Faces.Of("You", Palette.Player)];

    private SideButton _join = null!;
    private CodeBox _code = null!;

    /// <summary>The letters in <see cref="_code"/>. They are kept until the player finds a match, so that they can correct a wrong code.</summary>
    private string _typedCode = "";

    /// <summary>How the player pays for a new room. Determined whenever the menu is built, and after that, it can only become free.</summary>
    private InGameSpendMethod _spendMethod;

    /// <summary>Whether the player is entering the address of another server. The rest of the menu is hidden then.</summary>
    private bool _isChangingServer;

    [Injected] private partial IPwFService PwFService { get; }
    [Injected] private partial IPwFConfigProvider Config { get; }
    [Injected] private partial IPwfSaveDataProvider SavedRooms { get; }
    [Injected] private partial TermsAgreementDisplay Terms { get; }

    public override GameMenu ViewType => GameMenu.PwFHome;

    public override void Init()
    {
        OnTransitionOnCompleted += TransitionToPlayerAvatar;
        base.Init();
        UIService.OnPopupClosed += RefreshIfShown;
        PwFService.OnPurchaseProcessed += GoToRoom;
        PwFService.SubscribeToMatchFound(() => _typedCode = "");
        Own(new Subscription(() => UIService.OnPopupClosed -= RefreshIfShown), new Subscription(() => PwFService.OnPurchaseProcessed -= GoToRoom));
    }

    protected override void EnableView()
    {
        _isChangingServer = false;
        base.EnableView();
    }

    protected override IEnumerable<Stagenode> Build()
    {
        var plate = PagePart.Whole(middle: 770, new PlayerPlate(Player, OnTapEditUsername).At(Grid.Margin, Grid.Top));
        if (!OnlineOptions.Current.CanHaveOtherPlayers || _isChangingServer)
        {
            var serverPanel = new ServerPanel { Back = _isChangingServer ? () => SetChangingServer(false) : null };
            return [plate, PagePart.Whole(middle: 770, serverPanel.In(Grid.Box(Canvas.Width / 2, 440, 0, 0)))];
        }
        return
        [
            plate,
            PagePart.Left(
                middle: 640,
                [
                    .. BuildCreatePanel(),
                    new RoundButton(MenuIcons.Mystery, () => UIService.ShowPopup(PopupMenu.PwfInfo)).In(Grid.Box(920, 424, 96, 96)),
                ]),
            PagePart.Right(middle: 1296, [.. BuildJoinPanel(), .. BuildServerButton()]),
        ];
    }

    /// <summary>Returns a picture with the player's face on the left and a friend's on the right.</summary>
    private static Sprite PairWithFriend(Sprite playerFace) => new((canvas, area) =>
    {
        var side = area.Height;
        playerFace.PaintOn(canvas, new(area.Left, area.Top, area.Left + side, area.Bottom));
        Faces.Of("Host", Palette.Opponent).PaintOn(canvas, new(area.Right - side, area.Top, area.Right, area.Bottom));
    }) { Bleed = 14 };

    private Stagenode[] BuildCreatePanel()
    {
        _spendMethod = PwFService.UpdateSpendMethod();
        var cost = WriteCost(_spendMethod);
        // Players who have used all their free rooms know what a room is. Tell them when they get the next one instead.
        var timeToFreeRoom = _spendMethod == InGameSpendMethod.Free ? null : PwFService.FindTimeToFreeRoom();
        var text = timeToFreeRoom == null ? Phrases.FriendsCreateText : cost;
        return
        [
            Grid.At("Create", Grid.Margin, 400, 1000, 560, new Picture(SlabArt.Slab(ColorScheme.Hero, 64, 16))),
            Grid.At("Two", 330, 360, 420, 280, new Picture(TwoFaces)),
            Grid.At("Create text", 120, 656, 840, 120, new Label(text, Typography.Text) { Fit = TextFit.WrapAndShrink }),
            timeToFreeRoom is { } time
                ? new CountdownText(time, Phrases.FriendsNextFree) { Ended = RefreshIfShown }.In(Grid.Box(120, 784, 840, 64))
                : Grid.At("Cost", 120, 784, 840, 64, new Label(cost, Typography.Plain with { Color = Typography.Soft }) { Fit = TextFit.Shrink }),
            new MainButton(Phrases.FriendsCreate, OnTryPurchase) { Icon = _spendMethod == InGameSpendMethod.Ad ? MenuIcons.Film : null }
                .In(Grid.Box(200, 880, 680, 152)),
        ];
    }

    private Stagenode[] BuildJoinPanel()
    {
        _code = new(Config.RoomCodeCharLimit) { Text = _typedCode, Changed = OnCodeChanged, Submitted = OnJoinPress };
        _join = new(Phrases.FriendsJoin, OnJoinPress) { IsInteractable = _code.IsComplete };
        // If the panels are side by side, this one is as high as the one for creating a room.
        var joinPanelPlace = new ResizesInWideWindows(static _ => Grid.Box(Grid.Margin, 1056, 1000, 560));
        return
        [
            Grid.At("Join", Grid.Margin, 1096, 1000, 520, new Picture(SlabArt.Slab(ColorScheme.Panel, 64, 16)), joinPanelPlace),
            Grid.At("Join text", 120, 1132, 840, 72, new Label(Phrases.FriendsJoinText, Typography.Text) { Fit = TextFit.Shrink }),
            _code.In(Grid.Box(96, 1228, 888, 160)),
            _join.In(Grid.Box(300, 1444, 480, 112)),
        ];
    }

    /// <summary>Builds the button for changing the server, if the player has entered one.</summary>
    private IEnumerable<Stagenode> BuildServerButton()
    {
        if (FriendServer.Read(Stage.Current.Prefs) != "")
            yield return new SideButton(Phrases.FriendsServerTitle, () => SetChangingServer(true)).In(Grid.Box(240, 1644, 600, 80));
    }

    /// <summary>Returns whether there is a connection. Shows a popup if there is none.</summary>
    private static bool ConfirmConnected() => ConnectionManager.Instance?.ConfirmConnected() != false;

    private CombinedText WriteCost(InGameSpendMethod method) => method switch
    {
        InGameSpendMethod.Currency => Phrases.FriendsPrice(PwFService.GetRoomGemPrice()),
        InGameSpendMethod.Ad => Phrases.FriendsAdvert,
        _ => Phrases.FriendsFree(Math.Max(1, Config.NumberOfFreeRoomGenerations - SavedRooms.GetUsedFreeRoomCount())),
    };

    private void SetChangingServer(bool isChangingServer)
    {
        _isChangingServer = isChangingServer;
        Refresh();
    }

    private void OnTryPurchase()
    {
        if (ConfirmConnected()) Terms.Display(Purchase);
    }

    private void Purchase()
    {
        // A free room may have become available since the menu was built, for example overnight.
        if (PwFService.UpdateSpendMethod() == InGameSpendMethod.Free) _spendMethod = InGameSpendMethod.Free;
        switch (_spendMethod)
        {
            case InGameSpendMethod.Currency:
                PwFService.PayWithGems();
                break;
            case InGameSpendMethod.Ad:
                PwFService.PayWithAd();
                break;
            default:
                UIService.GoToMenu(GameMenu.PwFRoomGenMatchmaking);
                PwFService.PayWithFree();
                break;
        }
    }

    private void GoToRoom(bool isPaid)
    {
        if (isPaid && UIService.CurrentMenu == ViewType) UIService.GoToMenu(GameMenu.PwFRoomGenMatchmaking);
    }

    private void OnCodeChanged()
    {
        _typedCode = _code.Text;
        _join.IsInteractable = _code.IsComplete;
    }

    private void OnJoinPress()
    {
        if (!_code.IsComplete)
        {
            UIService.ShowPopup(PopupMenu.PwfInvalidRoomCode);
            return;
        }
        if (ConfirmConnected()) Terms.Display(Join);
    }

    private void Join()
    {
        UIService.GoToMenu(GameMenu.PwFJoinMatchmaking);
        PwFService.JoinRoom(_typedCode);
    }

    private void OnTapEditUsername() => UIService.ShowPopup(PopupMenu.UserNameInput, clearStack: true);

    /// <summary>Rebuilds the menu, because the player may have changed their name.</summary>
    private void RefreshIfShown()
    {
        // Don't rebuild the panel in which the player enters a server's address, because the text would be lost.
        if (!IsShowing || _isChangingServer || !OnlineOptions.Current.CanHaveOtherPlayers) return;
        Refresh();
        // The player may have closed a notice about a wrong code, for example.
        if (_typedCode != "") _code.BeginTyping();
    }
}
