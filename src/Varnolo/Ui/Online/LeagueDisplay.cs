/*
 * Draws one row of the league road. The widgets and the places that can be hidden are created with
 * the object, so Display can fill them regardless of whether Build has arranged them yet. Display
 * can be called again with another step, as it sets each changing part anew.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Match.Online;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>One step of the leagues: its badge, from when on it counts, and what it gives.</summary>
public sealed class LeagueDisplay : Widget
{
    public const float Height = 208;

    private readonly Picture _slab = new(), _badge = new();
    private readonly Label _name = new(Words.Bold(Words.Title)) { Align = TextAlign.Left, Fit = TextFit.Shrink }, _from = new(Words.Plain) { Align = TextAlign.Left }, _gems = new(Words.Bold(Words.Line));
    private readonly Stagenode _gemPlace = new("Gems", Rect.Around(320, 0, 120, 160)), _chestPlace = new("Chest", Rect.Around(196, 4, 132, 132)), _done = new("Done", Rect.Around(440, 0, 64, 64)), _line = new("Road", Rect.Around(-370, -110, 20, 60));

    public override Vector2 PreferredSize => new(1000, Height);

    /// <summary>
    /// Compares the step with the player's own league. If own is 5, step 4 gets the Panel coat and
    /// a check, step 5 the Player coat and a check, and step 6 the Frame coat and no check.
    /// </summary>
    public void Display(LeagueData step, int own, bool isLast)
    {
        var isOwn = step.League == own;
        _slab.Sprite = SlabArt.Slab(isOwn ? Coat.Player : step.League < own ? Coat.Panel : Coat.Frame, 48, 12);
        _badge.Sprite = LeagueArt.Badge(step.League);
        _name.Says = LeagueStanding.NameOf(step.League);
        _from.Says = CombinedText.Number(LeagueStanding.FindStart(step.League));
        (_gemPlace.Active, _chestPlace.Active, _line.Active) = (step.RankUpGems > 0, step.RankUpChest != null, !isLast);
        // Is also set when there are no gems, but then its place is hidden.
        _gems.Says = CombinedText.Number(step.RankUpGems);
        _done.Active = step.League <= own;
    }

    protected override void Build()
    {
        // The road piece is 60 high around y = -110, so it runs from -80 to -140, past the row's
        // lower edge at -104 towards the next row. It is added before the slab, so that the slab
        // covers its upper end.
        _line.Add(new Picture(SlabArt.Slab(Coat.Sun, SlabArt.Pill, 0)));
        Node.Add(_line);
        Node.Add(_slab);
        Node.Add(new Stagenode("Badge", Rect.Around(-370, 4, 168, 168)) { _badge });
        Node.Add(new Stagenode("League", Rect.Around(-60, 36, 400, 80)) { _name });
        Node.Add(new Stagenode("Cup", Rect.Around(-232, -42, 60, 60)) { new Picture(LeagueArt.Trophy) });
        Node.Add(new Stagenode("From", Rect.Around(-60, -42, 260, 56)) { _from });
        _gemPlace.Add(new Stagenode("Gem", Rect.Around(0, 22, 92, 92)) { new Picture(GemArt.Gem) });
        _gemPlace.Add(new Stagenode("Amount", Rect.Around(0, -50, 120, 56)) { _gems });
        Node.Add(_gemPlace);
        _chestPlace.Add(new Picture(ChestArt.Closed(ChestLook.Plain)));
        Node.Add(_chestPlace);
        _done.Add(new Picture(SlabArt.Slab(Coat.Go, SlabArt.Pill, 6)));
        _done.Add(new Stagenode("Check") { new Picture(IconArt.Check) }.Fill(12));
        Node.Add(_done);
    }
}
