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
        ShowMilestones(ladder, league, trophies);
    }

    /// <summary>Returns the height of a position on the road, relative to the centre of this section.</summary>
    /// <param name="position">0 at the beginning of the league, 1 at its end.</param>
    public float GetHeight(float position) => Beginning - Node.Size.Y / 2 + position * Node.Size.Y;

    protected override void Build()
    {
        Node.Add(new Stagenode("Groove", Rect.Around(0, 0, Width, Node.Size.Y)) { new Picture(LeagueArt.Road(ColorScheme.Frame)) });
        Node.Add(_fill);
        for (var i = 0; i < Varnolo.Match.Duels.LeagueTable.StepsPerLeague; i++)
        {
            var picture = new Picture();
            var node = new Stagenode("Milestone", Rect.Around(0, 0, Milestone, Milestone)) { picture };
            _milestones.Add((node, picture));
            Node.Add(node);
        }
        _handle.Size = new(Handle);
        _handle.Add(_face);
        Node.Add(_handle);
    }

    private void ShowMilestones(DuelRankList ladder, DuelRank league, int trophies)
    {
        for (var i = 0; i < _milestones.Count; i++)
        {
            var (node, picture) = _milestones[i];
            var step = league.SubRanks.ElementAtOrDefault(i);
            node.Active = step != null;
            if (step == null) continue;
            var isReached = step.BaseValue <= trophies;
            node.Position = new(0, GetHeight(ladder.GetRankRatio(league, step.BaseValue)));
            picture.Sprite = SlabArt.Slab(isReached ? ColorScheme.Sun : ColorScheme.Frame, SlabArt.Pill, 6);
        }
    }

    /// <summary>Returns how far along the road the player is, measured in leagues from the beginning of this one.</summary>
    private static float FindPlace(DuelRankList ladder, DuelRank league, int trophies)
    {
        var leagues = ladder.Ranks.ToList();
        var own = ladder.GetDuelSubRank(trophies);
        // The last step has no end, so players on it have come to the end of the road.
        var isOnLastStep = ladder.GetNextDuelSubRank(own).SubRank == null;
        if (isOnLastStep) return leagues.Count;
        return leagues.IndexOf(own.DuelRank!) - leagues.IndexOf(league) + ladder.GetRankRatio(own.DuelRank!, trophies);
    }
}
