/*
 * Draws one league's row from the player's trophies, the ladder and the claims in their profile.
 * LeagueDisplay is the parent: it places the road section, the header and a fixed set of step
 * cards, then hands the league's data down to them. Display can come before or after Build, so the
 * league is kept in a field and whichever of the two comes second calls Show. The step cards take
 * their heights from the road section, which keeps them level with its milestones. Trophies and
 * claims are read only in Show, so a change appears with the next Display.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Economy.LevelPrizes;
using Varnolo.Match.Duels;
using Varnolo.Match.Online;
using Varnolo.Match.Online.Ranks;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online.Ranks;

/// <summary>One league: its chest at the top, its steps with their prizes below, and its section of the road.</summary>
internal sealed class LeagueDisplay(DuelRankManager ranks, PlayerProfile player) : Widget
{
    public const float Height = 760;

    /// <summary>The gap between the rows of a list, which the road must bridge.</summary>
    private const float Gap = Grid.Gap / 2;

    /// <summary>
    /// In a row 1000 wide, the card is 896 wide and its centre is 52 to the right of the row's,
    /// which leaves the left 104 to the road.
    /// </summary>
    private const float CardLeft = 104, FirstStep = 84;

    /// <summary>
    /// The road section reaches Gap / 2 below the row, so the same amount is added here to cancel
    /// it. In a row 760 high, ratio 0 lands at 84 - 380 = -296, which is 84 above the card's lower
    /// edge.
    /// </summary>
    private readonly DuelRankMeterDisplay _meter = new() { Beginning = FirstStep + Gap / 2 };
    private readonly DuelRankInfoDisplay _info = new();
    /// <summary>
    /// Filled by Build, so a count above zero also tells Display that the row is built.
    /// </summary>
    private readonly List<SubRankThresholdDisplay> _stepDisplays = [];

    /// <summary>The league in this row. Lists set it before the row is built.</summary>
    private DuelRank? _league;

    public override Vector2 PreferredSize => new(1000, Height);

    public void Display(DuelRank league)
    {
        _league = league;
        var isBuilt = _stepDisplays.Count > 0;
        if (isBuilt) Show(league);
    }

    protected override void Build()
    {
        var width = Node.Size.X - CardLeft;
        var height = Node.Size.Y;
        Node.Add(_meter.In(Rect.Around(48 - Node.Size.X / 2, 0, 88, height + Gap)));
        Node.Add(new Stagenode("Card", Rect.Around(CardLeft / 2, 0, width, height)) { new Picture(SlabArt.Slab(ColorScheme.Panel, 48, 12)) });
        Node.Add(_info.In(Rect.Around(CardLeft / 2, height / 2 - 48, width, 96)));
        for (var i = 0; i < LeagueTable.StepsPerLeague; i++)
        {
            var stepDisplay = new SubRankThresholdDisplay();
            _stepDisplays.Add(stepDisplay);
            // The height of 0 is provisional, because Show moves the card to its milestone.
            Node.Add(stepDisplay.In(Rect.Around(CardLeft / 2, 0, width - 2 * Grid.Gap, 140)));
        }
        Node.Add(new RtlLayout());
        if (_league != null) Show(_league);
    }

    /// <summary>
    /// Needs the nodes from Build, since the heights depend on the size of the road section.
    /// </summary>
    private void Show(DuelRank league)
    {
        var trophies = ranks.Trophies;
        _info.Display(league, player);
        _meter.Display(ranks.DuelRankList, league, trophies);
        var ownStep = ranks.GetDuelSubRank().SubRank;
        for (var i = 0; i < _stepDisplays.Count; i++)
        {
            var stepDisplay = _stepDisplays[i];
            var step = league.Steps.ElementAtOrDefault(i);
            // A league with fewer steps than cards hides the rest. Setting this both ways brings a
            // card back if the row is given a longer league.
            stepDisplay.Node.Active = step != null;
            if (step == null) continue;
            var milestoneHeight = _meter.GetHeight(ranks.DuelRankList.GetRankRatio(league, step.MinTrophies));
            stepDisplay.Node.Position = stepDisplay.Node.Position with { Y = milestoneHeight };
            // Players who have lost trophies since still have the prize.
            var wasReachedBefore = step.RankUpPrizes.Exists(prize => prize.UniqueId is { } id && player.IsClaimed(id));
            // Either a claimed prize or enough trophies now will do. At 280 trophies, a step that
            // requires 300 is marked as reached only if one of its prizes has an id that is
            // claimed.
            stepDisplay.Display(step, isOwn: step == ownStep, isReached: wasReachedBefore || step.MinTrophies <= trophies);
        }
    }
}

/// <summary>A league's name in its colour, and the chest that players receive when they reach it.</summary>
internal sealed class DuelRankInfoDisplay : Widget
{
    private readonly Picture _slab = new(), _chest = new();
    private readonly Label _name = new() { Fit = TextFit.Shrink };

    public override Vector2 PreferredSize => new(896, 96);

    public void Display(DuelRank league, PlayerProfile player)
    {
        var firstStepNumber = LeaguesConfig.GetLeagueFromTrophies(league.MinTrophies);
        var firstStep = LeaguesConfig.GetLeagueData(firstStepNumber);
        var colorScheme = LeagueArt.GetColorScheme(firstStepNumber);
        _slab.Sprite = SlabArt.Slab(colorScheme, 48, 12);
        _name.Phrase = league.Name;
        _name.Style = colorScheme.TextStyle(FontSize.Title);
        // The chest shows only while it can still be earned or claimed. Once its id is claimed,
        // the sprite is null.
        var hasChest = firstStep.RankUpChest != null && !player.IsClaimed(DuelRankPrizeManager.GetChestId(firstStepNumber));
        _chest.Sprite = hasChest ? ChestArt.Closed(ChestLook.Plain) : null;
    }

    protected override void Build()
    {
        Node.Add(_slab);
        // At a width of 896, the name ends at 268 and the chest begins at 282, so they don't
        // overlap.
        Node.Add(new Stagenode("League", Rect.Around(0, 4, Node.Size.X - 360, 80)) { _name });
        Node.Add(new Stagenode("Chest", Rect.Around(Node.Size.X / 2 - 100, 12, 132, 132)) { _chest });
        Node.Add(new RtlLayout());
    }
}

/// <summary>One league step: its badge, the trophies that it requires, and the gems that it gives.</summary>
internal sealed class SubRankThresholdDisplay : Widget
{
    private readonly Picture _slab = new(), _badge = new();
    private readonly Label _name = new(Typography.Bold(FontSize.Line)) { Align = TextAlign.Left, Fit = TextFit.Shrink },
        _requiredTrophies = new(Typography.Plain) { Align = TextAlign.Left },
        _gems = new(Typography.Bold(FontSize.Line)) { Align = TextAlign.Left };
    private readonly Stagenode _gemPlace = new("Gems", Rect.Around(210, 0, 200, 100)), _done = new("Done", Rect.Around(370, 0, 60, 60));

    public override Vector2 PreferredSize => new(848, 140);

    /// <param name="isOwn">Whether the player is on this step.</param>
    /// <param name="isReached">Whether the player has ever reached the step, even if they have lost trophies since.</param>
    public void Display(SubRank step, bool isOwn, bool isReached)
    {
        _slab.Sprite = isOwn ? SlabArt.Slab(ColorScheme.Player, 40, 10) : null;
        _badge.Sprite = DuelRankDisplay.BadgeOf(step);
        _name.Phrase = step.Name;
        _requiredTrophies.Phrase = CombinedText.Number(step.MinTrophies);
        // Adds up the amounts of all prizes of the step, so 10 and 20 show as 30. Without prizes
        // the sum is 0 and the gem place is hidden.
        var gems = step.RankUpPrizes.Sum(static prize => prize.CurrencyAmount.IntValue);
        _gemPlace.Active = gems > 0;
        _gems.Phrase = CombinedText.Number(gems);
        _done.Active = isReached;
    }

    protected override void Build()
    {
        Node.Add(_slab);
        Node.Add(new Stagenode("Badge", Rect.Around(-336, 2, 124, 124)) { _badge });
        Node.Add(new Stagenode("Name", Rect.Around(-70, 32, 360, 64)) { _name });
        Node.Add(new Stagenode("Cup", Rect.Around(-222, -34, 56, 56)) { new Picture(LeagueArt.Trophy) });
        Node.Add(new Stagenode("From", Rect.Around(-60, -34, 260, 56)) { _requiredTrophies });
        _gemPlace.Add(new Stagenode("Gem", Rect.Around(-40, 0, 84, 84)) { new Picture(GemArt.Gem) });
        _gemPlace.Add(new Stagenode("Amount", Rect.Around(60, 0, 96, 64)) { _gems });
        _gemPlace.Add(new RtlLayout());
        Node.Add(_gemPlace);
        _done.Add(new Picture(SlabArt.Slab(ColorScheme.Go, SlabArt.Pill, 6)));
        _done.Add(new Stagenode("Check") { new Picture(IconArt.Check) }.Fill(12));
        Node.Add(_done);
        Node.Add(new RtlLayout());
    }
}
