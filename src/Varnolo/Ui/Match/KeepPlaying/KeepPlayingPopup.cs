using SkiaSharp;
using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.LiveOps.Streaks;
using Varnolo.Match.Session.Flow;
using Varnolo.Players.Powerups;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Match.KeepPlaying;

/// <summary>Offers the player the chance to continue a lost round. Only its two buttons close the popup, because the match waits for a decision.</summary>
internal sealed partial class KeepPlayingPopup : FreshPopup
{
    /// <summary>Three stones, one above the other two.</summary>
    private static readonly Sprite Stones = new(static (canvas, area) =>
    {
        PaintStone(StoneArt.Glass[0], x: .22f, y: .02f);
        PaintStone(StoneArt.Glass[1], x: 0, y: .42f);
        PaintStone(StoneArt.Glass[2], x: .44f, y: .42f);

        void PaintStone(Sprite stone, float x, float y)
        {
            var side = .56f * area.Width;
            stone.PaintOn(canvas, SKRect.Create(area.Left + x * area.Width, area.Top + y * area.Height, side, side));
        }
    });

    private static readonly Clip Raise = new(new ClipTrack(ClipProperty.Scale, Curve.Through((0, 0), (.45f, 0), (.6f, 1.35f), (.78f, 1))));

    [Injected] private partial IKeepPlayingService KeepPlayingService { get; }
    [Injected] private partial Lives Lives { get; }
    [Injected] private partial IStreakFusionService Streaks { get; }
    [Injected] private partial GameEvent GameEvent { get; }

    /// <summary>Ignores taps at first. The popup appears when the opponent's last stone lands, and the player may already be tapping a pit.</summary>
    public KeepPlayingPopup()
    {
        SecondsToSettle = .5f;
        // Some players are still tapping when the popup starts to accept taps. They may try one pit after another, so cover all pits, but not the main button
        // below them.
        OnTransitionOnCompleted = () => TapCatcher.Cover(Content, area: Rect.Around(0, 230, Canvas.Width, 1540));
    }

    public override PopupMenu ViewType => PopupMenu.KeepPlaying;

    public override bool GoBack() => true;

    protected override IEnumerable<Stagenode> Build()
    {
        if (KeepPlayingService.Offer is not { } offer) yield break;
        var level = GameEvent.CurrentOpponent?.Level ?? 0;
        // Block taps outside the popup, because the match waits for the player's decision.
        yield return ShowBackcast.Build();
        yield return Build(
            offer,
            lives: Lives.IsLevelSafe(level) ? null : Lives.Count,
            cooldown: KeepPlayingService.Pause,
            pay: Pay,
            giveUp: KeepPlayingService.GiveUp,
            streak: StreakFusionInfoPanel.Build(Streaks, level));
    }

    /// <param name="lives">The number of lives left if the match is lost. Null if that costs no life.</param>
    internal static PopupFrame Build(KeepPlayingOffer offer, int? lives, TimeSpan cooldown, Action pay, Action giveUp, params Stagenode[] streak)
    {
        var button = new PriceButton(Price.Free, pay, isMain: true) { Purpose = Phrases.KeepPlayingPlayOn };
        button.Display(offer.Spend);
        if (cooldown > TimeSpan.Zero) button.CoolDown(cooldown);

        List<Reward> rewards = [new Reward(Stones, Phrases.NumberPlus(offer.Stones))];
        if (BoostKind.Find(offer.Boost?.ID) is { } boost) rewards.Add(new Reward(boost.Tile, Numbers.Times(offer.BoostAmount)));
        var round = offer.Round;
        // A lost round only costs a life if it decides the match.
        var livesAfterRound = round.LosesMatch ? lives : null;
        var warning = EndGameLossWarningDisplay.Describe(round.PlayerScore, round.OpponentScore, livesAfterRound);
        return new(CombinedText.FromTable(offer.Title))
        {
            Hero = Stones,
            Body =
            [
                new Paragraph(DescribeScore(round)),
                new Paragraph(warning ?? CombinedText.FromTable(offer.SubTitle)),
                BuildTarget(offer),
                .. streak,
                new Paragraph(Phrases.KeepPlayingStones),
                new RewardSlots(rewards),
            ],
            Second = new SideButton(round.LosesMatch ? Phrases.ButtonGiveUp : Phrases.BoardRound(round.Number + 1), giveUp),
            Main = button,
        };
    }

    /// <summary>Returns the score and, in a match with several rounds, the number of the round. If a side ran empty, says that this has decided it.</summary>
    private static CombinedText DescribeScore(LostRound round)
    {
        if (round.HasEmptySide) return Phrases.ScoreSideEmpty(round.OpponentScore, round.PlayerScore);
        return round.Rounds > 1
            ? Phrases.KeepPlayingRound(round.Number, round.Rounds, round.PlayerScore, round.OpponentScore)
            : Phrases.KeepPlayingStand(round.PlayerScore, round.OpponentScore);
    }

    /// <summary>Shows the old target and the new one.</summary>
    private static Stagenode BuildTarget(KeepPlayingOffer offer) => new("Target", Rect.Around(0, 0, PopupFrame.ContentWidth, 176))
    {
        new Picture(SlabArt.Socket),
        new Stagenode("Caption", Rect.Around(0, 48, PopupFrame.ContentWidth, 32)) { new Label(Phrases.MatchFirstTo, Typography.Caption) },
        new Stagenode("Old target", Rect.Around(-150, -24, 160, 96))
        {
            new Label(CombinedText.Number(offer.Round.Target), ColorScheme.Panel.TextStyle(FontSize.Title) with { Color = Typography.Soft }),
        },
        new Stagenode("Arrow", Rect.Around(-24, -24, 72, 72)) { new Picture(IconArt.Arrow) { Color = Typography.Soft }, new RtlIcon() },
        new Stagenode("New target", Rect.Around(118, -24, 200, 96))
        {
            new Label(CombinedText.Number(offer.NewTarget), ColorScheme.Panel.TextStyle(FontSize.Action) with { Color = Palette.Sun }),
            new ClipPlayer(Raise) { PlaysOnEnable = true },
        },
        new RtlLayout(),
    };

    private void Pay()
    {
        Buy().LogFailure("[KeepPlayingPopup] The payment failed");

        async Task Buy()
        {
            // The other payment methods show their own error messages.
            if (!await KeepPlayingService.BuyKeepPlaying() && IsShowing && KeepPlayingService.Offer is { Spend.Method: InGameSpendMethod.Ad })
                Notice.Show(Content!, Phrases.AdvertNotWatched, MenuIcons.Film);
        }
    }
}
