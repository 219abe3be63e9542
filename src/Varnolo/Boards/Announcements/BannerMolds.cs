using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Parts;

namespace Varnolo.Boards.Announcements;

/// <summary>Builds the banners.</summary>
internal static class BannerMolds
{
    private static readonly Clip ShortClip = BuildClip(seconds: .95f);
    private static readonly Clip LongClip = BuildClip(seconds: 1.3f);
    private static readonly Clip DelayedClip = BuildClip(seconds: 1.3f, delay: .2f);
    private static readonly Clip ReadingClip = BuildClip(seconds: 2.4f);

    private static readonly Clip ExtraMoveClip = BuildClip(seconds: 1.5f, rise: 0);
    private static readonly Clip AnotherExtraMoveClip = new(
        new ClipTrack(ClipProperty.Scale, Curve.Through((0, 1), (.07f, 1.1f), (.2f, 1))),
        new ClipTrack(ClipProperty.Alpha, Curve.Through((0, 1), (1.3f, 1), (1.5f, 0))));

    public static IEnumerable<AnnouncementView> Build()
    {
        yield return BuildBanner(AnnouncementType.Capture, Phrases.BoardCapture, BannerArt.Capture);
        yield return BuildBanner(AnnouncementType.Tiebreaker, Phrases.BoardTieBreak, BannerArt.TieBreak);
        yield return BuildBanner(AnnouncementType.TimeOut, Phrases.BoardTimeOut, BannerArt.Round);
        yield return BuildBanner(AnnouncementType.StartingPlayer, CombinedText.Empty, BannerArt.Opponent, LongClip);
        yield return BuildRoundBanner();
        yield return BuildEmptySideBanner();
    }

    /// <summary>
    /// Builds a banner that appears over the opponent's store, or over the player's store if the opponent has earned it. The stones fall into the
    /// other one. On a sideways board, the stores are too narrow, so it's below the pits.
    /// </summary>
    internal static AnnouncementView BuildBanner(AnnouncementType type, CombinedText text, Sprite ribbon) =>
        BuildBanner(type, text, ribbon, ShortClip, (Player: BoardSkinMold.TopStore, Opponent: BoardSkinMold.BottomStore));

    /// <summary>
    /// Builds the banner for extra moves, which appears next to the store of the player who moves again. The match doesn't wait for it, so it's on the
    /// edge of the board, where it covers neither stones nor pits.
    /// </summary>
    public static AnnouncementView BuildExtraMoveBanner()
    {
        var label = new Label(Phrases.BoardExtraMove, BoardTypography.Title with { Size = 54 }) { Fit = TextFit.Shrink };
        var ribbon = new Picture(BannerArt.ExtraMove);
        var clipPlayer = new ClipPlayer(ExtraMoveClip);
        var panel = new Stagenode("Panel", Rect.Around(0, 0, 420, 84))
        {
            new Group(), clipPlayer, ribbon,
            new Stagenode("Words", Rect.Around(0, 0, 392, 84)) { label },
        };
        var view = new AnnouncementView
        {
            AnnouncementType = AnnouncementType.ExtraMove,
            ViewPanel = panel,
            Animation = clipPlayer,
            AnnouncementText = label,
            Ribbon = ribbon,
            OpponentRibbon = BannerArt.OpponentExtraMove,
            Heights = (Player: BoardSkinMold.BottomStore - 110, Opponent: BoardSkinMold.TopStore + 130),
            SidewaysX = 440,
            Repetition = AnotherExtraMoveClip,
        };
        // The next step of a lesson may already darken the board. The banner is in front of that.
        return AddToNode(new Stagenode("Extra move banner") { Order = 2 }, view);
    }

    private static AnnouncementView BuildBanner(
        AnnouncementType type, CombinedText text, Sprite ribbon, Clip motion, (float Player, float Opponent)? heightsByOwner = null)
    {
        var label = new Label(text, BoardTypography.Title) { Fit = TextFit.WrapAndShrink };
        var ribbonPicture = new Picture(ribbon);
        var clipPlayer = new ClipPlayer(motion);
        var panel = new Stagenode("Panel", Rect.Around(0, 0, 620, 130))
        {
            new Group(), clipPlayer, ribbonPicture,
            new Stagenode("Words", Rect.Around(0, 0, 472, 130)) { label },
        };
        var view = new AnnouncementView
        {
            AnnouncementType = type,
            ViewPanel = panel,
            Animation = clipPlayer,
            AnnouncementText = label,
            Ribbon = ribbonPicture,
            OpponentRibbon = BannerArt.Opponent,
            Heights = heightsByOwner,
        };
        return AddToNode(new Stagenode($"{type} banner"), view);
    }

    private static RoundAnnouncementView BuildRoundBanner()
    {
        var round = new Label(BoardTypography.Title) { Fit = TextFit.Shrink };
        var opponent = new Label(BoardTypography.Name) { ReadsTags = false, Fit = TextFit.Shrink };
        var (panel, clipPlayer, playerScore, opponentScore) = BuildPanel(LongClip, BannerArt.Round, round);
        panel.Add(new Stagenode("Player", Rect.Around(-160, 34, 300, 60)) { new Label(Phrases.BoardYou, BoardTypography.Name) });
        panel.Add(new Stagenode("Opponent", Rect.Around(160, 34, 300, 60)) { opponent });
        var view = new RoundAnnouncementView
        {
            AnnouncementType = AnnouncementType.Round,
            ViewPanel = panel,
            Animation = clipPlayer,
            LaterRound = DelayedClip,
            RoundNumberText = round,
            OpponentNameText = opponent,
            PlayerScoreText = playerScore,
            OpponentScoreText = opponentScore,
        };
        return AddToNode(new Stagenode("Round banner"), view);
    }

    private static EmptySideAnnouncementView BuildEmptySideBanner()
    {
        var reason = new Label(BoardTypography.Body) { Fit = TextFit.WrapAndShrink };
        var (panel, clipPlayer, playerScore, opponentScore) = BuildPanel(
            ReadingClip, BannerArt.TieBreak, new(Phrases.BoardNoStones, BoardTypography.Title) { Fit = TextFit.Shrink });
        panel.Add(new Stagenode("Reason", Rect.Around(0, 38, 660, 110)) { reason });
        var view = new EmptySideAnnouncementView
        {
            AnnouncementType = AnnouncementType.EmptySide,
            ViewPanel = panel,
            Animation = clipPlayer,
            ReasonText = reason,
            PlayerScoreText = playerScore,
            OpponentScoreText = opponentScore,
        };
        return AddToNode(new Stagenode("Empty side banner"), view);
    }

    /// <summary>Adds a view and its panel to the banner's node, which callers get from the view.</summary>
    private static T AddToNode<T>(Stagenode banner, T view) where T : AnnouncementView
    {
        banner.Add(view);
        if (view.Heights == null) banner.Add(new BoardScale());
        banner.Add(view.ViewPanel);
        return view;
    }

    /// <summary>Builds a panel with a ribbon above and a number for each player below.</summary>
    private static (Stagenode Panel, ClipPlayer Animation, Label PlayerScore, Label OpponentScore) BuildPanel(Clip motion, Sprite ribbon, Label headline)
    {
        var playerScore = new Label(BoardTypography.Number);
        var opponentScore = new Label(BoardTypography.Number);
        var clipPlayer = new ClipPlayer(motion);
        var panel = new Stagenode("Panel", Rect.Around(0, 0, 760, 380))
        {
            new Group(),
            clipPlayer,
            new Picture(SlabArt.Slab(ColorScheme.Panel, 64, 16)),
            new Stagenode("Headline", Rect.Around(0, 158, 700, 136))
            {
                new Picture(ribbon),
                new Stagenode("Words", Rect.Around(0, 0, 560, 136)) { headline },
            },
            new Stagenode("Own number", Rect.Around(-160, -84, 130, 110)) { new Picture(SlabArt.Slab(ColorScheme.Player, 40, 8)), playerScore },
            new Stagenode("Their number", Rect.Around(160, -84, 130, 110)) { new Picture(SlabArt.Slab(ColorScheme.Opponent, 40, 8)), opponentScore },
        };
        return (panel, clipPlayer, playerScore, opponentScore);
    }

    /// <summary>Builds a clip that makes a banner spring in, stay for a while and leave upwards.</summary>
    /// <param name="rise">How far the banner moves upwards while it disappears.</param>
    private static Clip BuildClip(float seconds, float delay = 0, float rise = 90)
    {
        return new(
            Track(ClipProperty.Scale, new(0, .4f, InSlope: 8, OutSlope: 8), new(.18f, 1.1f), new(.3f, 1), new(seconds, 1)),
            Track(ClipProperty.Alpha, new(0, 0), new(.1f, 1), new(seconds - .2f, 1), new(seconds, 0)),
            Track(ClipProperty.Y, new(0, 0), new(seconds - .2f, 0), new(seconds, rise)));

        ClipTrack Track(ClipProperty property, params CurveKey[] keys)
        {
            var delayedKeys = Array.ConvertAll(keys, key => key with { Time = key.Time + delay });
            return new ClipTrack(property, new Curve(delayedKeys));
        }
    }
}
