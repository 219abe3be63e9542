using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Match.Duels;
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

    /// <summary>How far a section reaches into the next one. When positions are rounded to pixels, there could be a gap otherwise.</summary>
    private const float Overlap = 2;

    private readonly Picture _face = new();
    private readonly Stagenode _groove = new("Groove") { new Picture(LeagueArt.Road(ColorScheme.Frame)) };
    private readonly Stagenode _fill = new("Fill") { new Picture(LeagueArt.Road(ColorScheme.Sun)) }, _handle = new("Player");
    private readonly List<(Stagenode Node, Picture Picture)> _milestones = [];

    /// <summary>The distance from the lower end of the section to the beginning of the league.</summary>
    public float Beginning { get; init; }

    public override Vector2 PreferredSize => new(Handle, 700);

    public void Display(DuelRankList ladder, DuelRank league, int trophies)
    {
        var bottom = -Node.Size.Y / 2;
        var top = Node.Size.Y / 2;
        var playerHeight = GetHeight(FindPlayer(ladder, league, trophies));
        var fillTop = Math.Clamp(playerHeight, bottom, top);
        var isLastSection = ladder.GetNextDuelRank(league) == null;
        var overlap = isLastSection ? 0 : Overlap;
        Stretch(_groove, bottom, top + overlap);
        _fill.Active = fillTop > bottom;
        Stretch(_fill, bottom, fillTop < top ? fillTop : top + overlap);
        // If the player is beyond this section, their face is on the next one, unless this is the last.
        _handle.Active = fillTop > bottom && (fillTop < top || isLastSection);
        _handle.Position = new(0, Math.Clamp(fillTop, bottom + Handle / 2, top - Handle / 2));
        _face.Sprite = Faces.Of("You", Palette.Player);
        ShowMilestones(ladder, league, trophies);
    }

    /// <summary>Returns the height of a position on the road, relative to the centre of this section.</summary>
    /// <param name="position">0 at the beginning of the league, 1 at its end.</param>
    public float GetHeight(float position) => Beginning - Node.Size.Y / 2 + position * Node.Size.Y;

    protected override void Build()
    {
        Node.Add(_groove);
        Node.Add(_fill);
        for (var i = 0; i < LeagueTable.StepsPerLeague; i++)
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

    private static void Stretch(Stagenode road, float bottom, float top)
    {
        road.Size = new(Width, top - bottom);
        road.Position = new(0, (top + bottom) / 2);
    }

    private void ShowMilestones(DuelRankList ladder, DuelRank league, int trophies)
    {
        for (var i = 0; i < _milestones.Count; i++)
        {
            var (node, picture) = _milestones[i];
            var step = league.Steps.ElementAtOrDefault(i);
            node.Active = step != null;
            if (step == null) continue;
            var isReached = step.MinTrophies <= trophies;
            node.Position = new(0, GetHeight(ladder.GetRankRatio(league, step.MinTrophies)));
            picture.Sprite = SlabArt.Slab(isReached ? ColorScheme.Sun : ColorScheme.Frame, SlabArt.Pill, 6);
        }
    }

    /// <summary>Returns the player's position on the road, measured in leagues from the beginning of this one. See <see cref="GetHeight"/>.</summary>
    private static float FindPlayer(DuelRankList ladder, DuelRank league, int trophies)
    {
        var leagues = ladder.Ranks.ToList();
        var ownStep = ladder.GetDuelSubRank(trophies);
        // The last step has no end, so players on it have come to the end of the road.
        var isOnLastStep = ladder.GetNextDuelSubRank(ownStep).SubRank == null;
        if (isOnLastStep) return leagues.Count;
        var ownLeague = ownStep.DuelRank!;
        var leaguesAhead = leagues.IndexOf(ownLeague) - leagues.IndexOf(league);
        return leaguesAhead + ladder.GetRankRatio(ownLeague, trophies);
    }
}
