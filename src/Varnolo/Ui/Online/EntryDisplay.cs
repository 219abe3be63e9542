using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Online;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>A player on a leaderboard. The first three places have medals, and the player's own row is blue.</summary>
internal sealed class EntryDisplay : Widget
{
    public const float Height = 124;

    /// <summary>The colours of the first three places: gold, silver and bronze.</summary>
    private static readonly ColorScheme[] Medals = [ColorScheme.Sun, LeagueArt.ColorSchemes[1], LeagueArt.ColorSchemes[0]];

    private readonly Picture _slab = new(), _face = new(), _medal = new();
    private readonly Label _ranking = new(Typography.Bold(FontSize.Line)) { Fit = TextFit.Shrink };
    private readonly Label _trophies = new(Typography.Bold(FontSize.Line)) { Align = TextAlign.Right, Fit = TextFit.Shrink };
    private readonly Label _name = new(Typography.Plain) { Align = TextAlign.Left, Fit = TextFit.Shrink };
    private readonly Label _country = new(Typography.Caption with { Color = Color.White }) { Align = TextAlign.Left, Fit = TextFit.Shrink };

    public LeaderboardEntry PlayerEntry { get; private set; }

    public override Vector2 PreferredSize => new(Grid.Width, Height);

    /// <summary>The vertical position of the name. It is centred if there is no country below it.</summary>
    private float NameY => string.IsNullOrEmpty(PlayerEntry.Country) ? 2 : 18;

    /// <param name="isOwn">Whether this is the player's own row.</param>
    public void Display(LeaderboardEntry entry, bool isOwn)
    {
        PlayerEntry = entry;
        _slab.Sprite = SlabArt.Slab(isOwn ? ColorScheme.Player : ColorScheme.Panel, 40, 10);
        _face.Sprite = isOwn ? Faces.Of(Cast.You.Id, Palette.Player) : Faces.OfPerson(entry.Username, Palette.Opponent);
        var hasMedal = entry.Ranking >= 1 && entry.Ranking <= Medals.Length;
        _medal.Sprite = hasMedal ? SlabArt.Slab(Medals[entry.Ranking - 1], SlabArt.Pill, 6) : null;
        _name.Phrase = CombinedText.Untranslated(entry.Username);
        _country.Phrase = CombinedText.Untranslated(Countries.Translate(entry.Country, PlayerCulture.Current));
        _country.Color = isOwn ? Color.White : Typography.Soft;
        _ranking.Phrase = CombinedText.Number(entry.Ranking);
        _trophies.Phrase = CombinedText.Number(entry.Trophies);
        // Lists fill their rows before they are built. Build then places the name.
        if (_name.IsOnNode) _name.Node.Position = _name.Node.Position with { Y = NameY };
    }

    protected override void Build()
    {
        var right = Node.Size.X / 2;
        var left = -right;
        // The name and country fill the space between the face and the trophies.
        const float spaceForFace = 260, spaceForTrophies = 300;
        const float textX = (spaceForFace - spaceForTrophies) / 2;
        var textWidth = Node.Size.X - spaceForFace - spaceForTrophies;
        Node.Add(_slab);
        Node.Add(new Stagenode("Medal", Rect.Around(left + 72, 2, 80, 80)) { _medal });
        Node.Add(new Stagenode("Place", Rect.Around(left + 72, 2, 100, 64)) { _ranking });
        Node.Add(new Stagenode("Face", Rect.Around(left + 184, 2, 100, 100)) { _face });
        Node.Add(new Stagenode("Name", Rect.Around(textX, NameY, textWidth, 56)) { _name });
        Node.Add(new Stagenode("Country", Rect.Around(textX, -28, textWidth, 40)) { _country });
        Node.Add(new Stagenode("Cup", Rect.Around(right - 52, 2, 64, 64)) { new Picture(LeagueArt.Trophy) });
        Node.Add(new Stagenode("Trophies", Rect.Around(right - 172, 2, 160, 64)) { _trophies });
        Node.Add(new RtlLayout());
    }
}
