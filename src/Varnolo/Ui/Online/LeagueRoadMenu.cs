/*
 * Arranges the scrolling road of leagues together with the badges for the player's best, current
 * and next step. The base class calls Build on each opening, so the badges and the layout follow
 * the latest rank. The three badges are wrapped by the road's ScrollWhenTapped, so the road must
 * be created before them.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Match.Online.Ranks;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Online.Ranks;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>All league steps along one road, with their prizes. Above or beside the road are the player's current, next and best step.</summary>
internal sealed partial class LeagueRoadMenu : OnlineMenu
{
    private const float RoadTop = 248, RoadBottom = 1720;

    [Injected] private partial DuelRankManager Ranks { get; }

    public LeagueRoadMenu() => OnDismiss = () => UIService.GoToMenu(GameMenu.Pvp);

    public override GameMenu ViewType => GameMenu.LeagueRoad;

    protected override TopBarState TopBar => TopBarState.None;

    protected override IEnumerable<Stagenode> Build()
    {
        var road = new RankListDisplay(Ranks, Player);
        var roadNode = road.In(Grid.Box(Grid.Margin, RoadTop, 1000, RoadBottom - RoadTop));
        roadNode.Add(new ReachesBar(RoadBottom));
        // Must use the same test as NextTierDuelRankDisplay, which hides itself at the top step.
        // Otherwise the arrow and the width below wouldn't fit what is visible.
        var hasNext = Ranks.DuelRankList.GetNextDuelSubRank(Ranks.GetDuelSubRank()).SubRank != null;
        // With a next step, the group reaches from 680 to 884 + 150 = 1034, which is 354; without
        // one, it is just the current badge of 150. Wide windows double the size and centre it on
        // 540: 354 becomes 708, from 186 to 894.
        var stepsWidth = hasNext ? 354 : 150;
        return
        [
            PagePart.FullRight(RoadTop, RoadBottom, roadNode),
            PagePart.TopLeft(
                top: TitleTop,
                new RoundButton(IconArt.Back, OnDismiss).In(Grid.Box(Grid.Margin, 48, 96, 96)),
                new Stagenode("Title and best")
                {
                    new RtlLayout(),
                    new MovesInWideWindows(from: Grid.Box(160, 40, 480, 200), to: Grid.Box(300, 40, 480, 200)),
                    Grid.At("Title", 160, TitleTop, 480, 112, new Label(Phrases.LeagueTitle, Typography.Bold(FontSize.Action)) { Fit = TextFit.Shrink }),
                    road.ScrollWhenTapped(new MaxDuelRankDisplay(Ranks)).In(Grid.Box(160, 144, 480, 96)),
                }.Fill()),
            PagePart.Left(
                middle: 460,
                new Stagenode("Current and next")
                {
                    new RtlLayout(),
                    new MovesInWideWindows(from: Grid.Box(680, 40, stepsWidth, 176), to: Grid.Box(540 - stepsWidth, 284, 2 * stepsWidth, 352)),
                    road.ScrollWhenTapped(new CurrentDuelRankDisplay(Ranks)).In(Grid.Box(680, 40, 150, 176)),
                    Grid.At("Arrow", 828, 72, 56, 64, new Picture(hasNext ? IconArt.Arrow : null) { Color = Typography.Soft }, new RtlIcon()),
                    road.ScrollWhenTapped(new NextTierDuelRankDisplay(Ranks)).In(Grid.Box(884, 40, 150, 176)),
                }.Fill()),
        ];
    }
}
