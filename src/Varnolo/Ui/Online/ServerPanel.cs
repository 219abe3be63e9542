using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Online;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>Where no friend can come by himself, one of them runs a server; its address goes here.</summary>
internal sealed class ServerPanel : Widget
{
    private const int LongestAddress = 200;

    private readonly Label _answer = new(Words.Text) { Fit = TextFit.WrapAndShrink };
    private readonly InputBox _address;
    private readonly MainButton _keep;

    public ServerPanel()
    {
        _keep = new(Phrases.FriendsServerKeep, Keep);
        _address = new(Phrases.FriendsServerHint, LongestAddress) { Submitted = _ => Keep() };
    }

    public override Vector2 PreferredSize => new(1000, 1000);

    protected override void Build()
    {
        Node.Add(new Picture(SlabArt.Slab(Coat.Hero, 64, 16)));
        Node.Add(new Stagenode("Title", Rect.Around(0, 400, 880, 112))
        {
            new Label(Phrases.FriendsServerTitle, Words.Bold(Words.Title)) { Fit = TextFit.Shrink },
        });
        Node.Add(new Stagenode("Text", Rect.Around(0, 210, 840, 240)) { new Label(Phrases.FriendsServerText, Words.Text) { Fit = TextFit.WrapAndShrink } });
        Node.Add(_address.In(Rect.Around(0, -20, 840, 176)));
        Node.Add(new Stagenode("Answer", Rect.Around(0, -220, 840, 160)) { _answer });
        Node.Add(_keep.In(Rect.Around(0, -500, 584, 152)));
        _address.Text = FriendServer.Read(Stage.Prefs) ?? "";
    }

    private void Keep() => _answer.Says = FriendServer.TryKeep(Stage.Prefs, _address.Text) ? Phrases.FriendsServerKept : Phrases.FriendsServerWrong;
}
