using Stagix;
using Varnolo.Art;
using Type = Varnolo.Art.Type;

namespace Varnolo.Boards.Announcements;

/// <summary>Builds the banners.</summary>
internal static class BannerMolds
{
    private static readonly Clip Short = Flight(.95f), Long = Flight(1.3f);

    public static IEnumerable<AnnouncementView> Build()
    {
        yield return BuildBanner(AnnouncementType.Capture, "CAPTURE!", BannerArt.Capture);
        yield return BuildBanner(AnnouncementType.ExtraMove, "EXTRA MOVE!", BannerArt.ExtraMove);
        yield return BuildBanner(AnnouncementType.Tiebreaker, "TIE-BREAK!", BannerArt.TieBreak);
        yield return BuildRoundBanner();
    }

    private static AnnouncementView BuildBanner(AnnouncementType type, string text, Sprite look)
    {
        var (label, ribbon, player) = (new Label(text, Type.Title), new Picture(look), new ClipPlayer(Short));
        var panel = new Stagenode("Panel", Rect.Around(0, 0, 620, 130)) { new Group(), player, ribbon, label };
        var view = new AnnouncementView
        {
            AnnouncementType = type,
            ViewPanel = panel,
            Animation = player,
            AnnouncementText = label,
            Ribbon = ribbon,
            OpponentRibbon = BannerArt.Opponent,
        };
        // Over the far store, where it hides nothing that the player needs now.
        _ = new Stagenode($"{type} banner", Rect.Around(0, 522, 0, 0)) { view, panel };
        return view;
    }

    private static RoundAnnouncementView BuildRoundBanner()
    {
        var player = new ClipPlayer(Long);
        var (round, opponent) = (new Label("", Type.Title), new Label("", Type.Name) { ReadsTags = false, Fit = TextFit.Shrink });
        var (own, theirs) = (new Label("", Type.Number), new Label("", Type.Number));
        var panel = new Stagenode("Panel", Rect.Around(0, 0, 760, 380))
        {
            new Group(), player,
            new Picture(SlabArt.Slab(Coat.Panel, 64, 16)),
            new Stagenode("Round", Rect.Around(0, 158, 700, 136)) { new Picture(BannerArt.Round), round },
            new Stagenode("Player", Rect.Around(-160, 34, 300, 60)) { new Label("YOU", Type.Name) },
            new Stagenode("Opponent", Rect.Around(160, 34, 300, 60)) { opponent },
            new Stagenode("Own wins", Rect.Around(-160, -74, 130, 110)) { new Picture(SlabArt.Slab(Coat.Player, 40, 8)), own },
            new Stagenode("Their wins", Rect.Around(160, -74, 130, 110)) { new Picture(SlabArt.Slab(Coat.Opponent, 40, 8)), theirs },
        };
        var view = new RoundAnnouncementView
        {
            AnnouncementType = AnnouncementType.Round,
            ViewPanel = panel,
            Animation = player,
            RoundNumberText = round,
            OpponentNameText = opponent,
            PlayerScoreText = own,
            OpponentScoreText = theirs,
        };
        _ = new Stagenode("Round banner") { view, panel };
        return view;
    }

    /// <summary>Springs in, stays, and is gone upward.</summary>
    private static Clip Flight(float seconds) => new(
        new(ClipProperty.Scale, new(new(0, .4f, 8, 8), new(.18f, 1.1f), new(.3f, 1), new(seconds, 1))),
        new(ClipProperty.Alpha, new(new(0, 0), new(.1f, 1), new(seconds - .2f, 1), new(seconds, 0))),
        new(ClipProperty.Y, new(new(0, 0), new(seconds - .2f, 0), new(seconds, 90))));
}
