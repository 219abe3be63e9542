using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Match.Online;
using Varnolo.Match.Online.Ranks;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online.Ranks;

/// <summary>
/// The badge of a step in the leagues, with a line of text below it. If there is a caption, everything is on one small line. A <see cref="DuelRank"/> is a
/// league, a <see cref="SubRank"/> is one of its steps, and a <see cref="DuelSubRank"/> is both together.
/// </summary>
public sealed class DuelRankDisplay : Widget
{
    /// <summary>The small line, or null if there is no caption.</summary>
    private readonly IconLabel? _iconLabel;
    private readonly Picture _icon;
    private readonly Label _value;

    public DuelRankDisplay(CombinedText? caption = null)
    {
        if (caption == null)
        {
            _icon = new Picture();
            _value = new Label(Typography.Plain) { Fit = TextFit.Shrink };
            return;
        }
        _iconLabel = new IconLabel { IconSize = 2, Prefix = { Phrase = caption } };
        _icon = _iconLabel.Icon;
        _value = _iconLabel.Label;
        _value.Style = Typography.Caption;
    }

    public override Vector2 PreferredSize => new(150, 176);

    /// <summary>The step on display.</summary>
    public DuelSubRank ShowingDuelSubRank { get; private set; }

    /// <summary>Shows the step that a player with this number of trophies is on.</summary>
    public void Display(DuelRankList ladder, int trophies) => Display(ladder.GetDuelSubRank(trophies), CombinedText.Number(trophies));

    /// <summary>Shows a league by its lowest step.</summary>
    public void Display(DuelRank league) => Display(new DuelSubRank(league, league.LowestStep));

    public void Display(DuelSubRank step, CombinedText? value = null)
    {
        ShowingDuelSubRank = step;
        _icon.Sprite = BadgeOf(step.SubRank);
        _value.Phrase = value;
    }

    internal static Sprite? BadgeOf(SubRank? step) => step == null ? null : LeagueArt.Badge(LeaguesConfig.GetLeagueFromTrophies(step.MinTrophies));

    protected override void Build()
    {
        if (_iconLabel != null) Node.Add(new Stagenode("Line") { _iconLabel }.Fill());
        else BuildBadgeAboveText();
    }

    private void BuildBadgeAboveText()
    {
        Node.Add(new Stagenode("Icon", Rect.Around(0, 24, 128, 128)) { _icon });
        Node.Add(new Stagenode("Value", Rect.Around(0, -64, Node.Size.X, 48)) { _value });
    }
}

/// <summary>A small badge with the glow of its league, for places with little room.</summary>
internal sealed class DuelRankMiniDisplay(int trophies) : Widget
{
    public override Vector2 PreferredSize => new(100);

    protected override void Build()
    {
        var stepNumber = LeaguesConfig.GetLeagueFromTrophies(trophies);
        Node.Add(new Stagenode("Glow", Rect.Around(default, Node.Size * 1.7f))
        {
            new Picture(HaloArt.Glow) { Color = (Color)LeagueArt.GetColorScheme(stepNumber).Top with { A = .5f } },
        });
        Node.Add(new Stagenode("Icon") { new Picture(LeagueArt.Badge(stepNumber)) }.Fill());
    }
}
