using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Match.Online.Ranks;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online.Ranks;

/// <summary>
/// One league's section of the vertical road, with a milestone for each step. The road is golden up to the player's position, which is marked with their face.
/// The sections of all leagues form one road.
/// </summary>
internal sealed class DuelRankMeterDisplay : Widget
{
    private const float Width = 36, Handle = 88, Milestone = 56;

    private readonly Picture _face = new();
    private readonly Stagenode _fill = new("Fill") { new Picture(LeagueArt.Road(ColorScheme.Sun)) }, _handle = new("Player");
    private readonly List<(Stagenode Node, Picture Picture)> _milestones = [];

    /// <summary>The distance from the lower end of the section to the beginning of the league.</summary>
    public float Beginning { get; init; }

    public override Vector2 PreferredSize => new(Handle, 700);

    public void Display(DuelRankList ladder, DuelRank league, int trophies)
    {
        var bottom = -Node.Size.Y / 2;
        var top = Node.Size.Y / 2;
        var reached = Math.Clamp(GetHeight(FindPlace(ladder, league, trophies)), bottom, top);
        _fill.Active = reached > bottom;
        _fill.Size = new(Width, reached - bottom);
        _fill.Position = new(0, (reached + bottom) / 2);
        // If the player is beyond this section, their face is on the next one, unless this is the last.
        _handle.Active = reached > bottom && (reached < top || ladder.GetNextDuelRank(league) == null);
        _handle.Position = new(0, Math.Clamp(reached, bottom + Handle / 2, top - Handle / 2));
        _face.Sprite = Faces.Of("You", Palette.Player);
        for (var i = 0; i < _milestones.Count; i++)
        {
            var step = league.SubRanks.ElementAtOrDefault(i);
            _milestones[i].Node.Active = step != null;
            if (step == null) continue;
            _milestones[i].Node.Position = new(0, GetHeight(ladder.GetRankRatio(league, step.BaseValue)));
            _milestones[i].Picture.Sprite = SlabArt.Slab(step.BaseValue <= trophies ? ColorScheme.Sun : ColorScheme.Frame, SlabArt.Pill, 6);
        }
    }

    /// <summary>Returns the height of a position in the league, relative to the centre.</summary>
    /// <param name="ratio">See <see cref="DuelRankList.GetRankRatio"/>.</param>
    public float GetHeight(float ratio) => Beginning - Node.Size.Y / 2 + ratio * Node.Size.Y;

    protected override void Build()
    {
        Node.Add(new Stagenode("Groove", Rect.Around(0, 0, Width, Node.Size.Y)) { new Picture(LeagueArt.Road(ColorScheme.Frame)) });
        Node.Add(_fill);
        for (var i = 0; i < Varnolo.Match.Duels.LeagueTable.StepsPerLeague; i++)
        {
            var picture = new Picture();
            _milestones.Add((new("Milestone", Rect.Around(0, 0, Milestone, Milestone)) { picture }, picture));
            Node.Add(_milestones[i].Node);
        }
        _handle.Size = new(Handle);
        _handle.Add(_face);
        Node.Add(_handle);
    }

    /// <summary>Returns the player's position in this league: 0 at its beginning, 1 at its end, and negative if they are in the league below.</summary>
    private static float FindPlace(DuelRankList ladder, DuelRank league, int trophies)
    {
        // There is nothing above the last step, so a player on it has reached the end.
        if (ladder.GetNextDuelSubRank(ladder.GetDuelSubRank(trophies)).SubRank == null) return 1;
        if (trophies >= league.GetMinRank()) return Math.Min(1, ladder.GetRankRatio(league, trophies));
        return ladder.GetPreviousDuelRank(league) is { } previous && trophies >= previous.GetMinRank() ? ladder.GetRankRatio(previous, trophies) - 1 : -1;
    }
}
