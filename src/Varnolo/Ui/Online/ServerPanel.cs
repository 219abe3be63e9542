using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Online;
using Varnolo.Online.Cloud.Remote;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>Lets the player enter the address of a friend's server if the game has none.</summary>
internal sealed class ServerPanel : Widget
{
    private const int MaxAddressLength = 200;
    private const float ContentWidth = 840;

    private readonly Label _message = new(Typography.Text) { Fit = TextFit.Wrap };
    private readonly Stagenode _messageNode;
    private readonly InputBox _address;
    private readonly MainButton _saveButton;

    public ServerPanel()
    {
        _messageNode = new("Answer", Rect.Around(0, 0, ContentWidth, 0)) { _message };
        _saveButton = new(Phrases.FriendsServerKeep, Save);
        _address = new(Phrases.FriendsServerHint, MaxAddressLength)
        {
            Socket = SlabArt.Waiting, HasCount = false, Changed = _ => ShowMessage(null), Submitted = _ => Save(),
        };
    }

    /// <summary>Called when the player clicks the back button. There is none if this is null.</summary>
    public Action? Back { get; init; }

    public override Vector2 PreferredSize => default;

    protected override void Build()
    {
        Node.Pivot = new(.5f, 1);
        Node.Add(new Picture(SlabArt.Slab(ColorScheme.Hero, 64, 16)));
        // Leave room for the picture and the title on the upper edge, and for the button on the lower one.
        Node.Add(new ShelfGroup { Padding = new(80, 320, 80, _saveButton.PreferredSize.Y / 2 + 40), Spacing = 24 });
        Node.Add(new RtlLayout());
        Node.Add(AttachToEdge(new("Two", Rect.Around(0, -60, 420, 280)) { new Picture(PwFHomeMenu.TwoFaces) }, new(.5f, 1)));
        Node.Add(AttachToEdge(new("Title", Rect.Around(0, -256, ContentWidth, 80))
        {
            new Label(Phrases.FriendsServerTitle, Typography.Bold(FontSize.Title)) { Fit = TextFit.Shrink },
        }, new(.5f, 1)));
        if (Back != null) Node.Add(AttachToEdge(new RoundButton(IconArt.Back, Back).In(Rect.Around(72, -72, 96, 96)), new(0, 1)));
        Node.Add(BuildStep(ColorScheme.Player, MenuIcons.Online, Phrases.FriendsServerStart));
        Node.Add(BuildStep(ColorScheme.Go, MenuIcons.Paper, Phrases.FriendsServerRead));
        Node.Add(BuildStep(ColorScheme.Opponent, MenuIcons.Pencil, Phrases.FriendsServerEnter));
        Node.Add(_address.In(Rect.Around(0, 0, ContentWidth, 136)));
        Node.Add(_messageNode);
        Node.Add(AttachToEdge(_saveButton, new(.5f, 0)));
        var address = FriendServer.Read(Stage.Prefs);
        _address.Text = address;
        // Players may return to this menu before they restart the game. Remind them that the saved address only takes effect then.
        ShowMessage(address != "" && !OnlineOptions.Current.CanHaveOtherPlayers ? Phrases.FriendsServerKept : null);
    }

    private static Stagenode BuildStep(ColorScheme colorScheme, Sprite sign, CombinedText text) =>
        new PictureLine(BoostArt.Tile(colorScheme, sign), text).In(Rect.Around(0, 0, ContentWidth, 112));

    /// <summary>Places a node at the panel's edge, outside the column of contents.</summary>
    private static Stagenode AttachToEdge(Stagenode thing, Vector2 anchor)
    {
        thing.Anchor = anchor;
        thing.Add(new LayoutItem { IsIgnored = true });
        return thing;
    }

    private void Save()
    {
        if (!_saveButton.IsInteractable) return;
        var lacksHttps = ServerAddress.Parse(_address.Text)?.LacksHttps == true;
        if (lacksHttps) ShowMessage(Phrases.FriendsServerHttps);
        else ShowMessage(FriendServer.TrySave(Stage.Prefs, _address.Text) ? Phrases.FriendsServerKept : Phrases.FriendsServerWrong);
    }

    private void ShowMessage(CombinedText? message)
    {
        _message.Phrase = message;
        _messageNode.Active = message != null;
        Refresh();
    }

    private void Refresh() => _saveButton.IsInteractable = _address.Text.Trim() != FriendServer.Read(Stage.Prefs);
}
