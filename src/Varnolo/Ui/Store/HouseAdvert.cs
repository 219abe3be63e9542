using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Economy.Cosmetics;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Map;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <summary>An advert for the game itself, with a landscape, a boss or a board that the player hasn't reached yet.</summary>
/// <param name="Picture">The large picture above the text.</param>
/// <param name="View">Shown instead of a picture.</param>
internal sealed record HouseAdvert(CombinedText Headline, CombinedText Line, Sprite? Picture = null, Stagenode? View = null)
{
    private const int LandscapeLevels = Landscape.Segments * Road.Levels;
    private const float ViewHeight = 560;

    public static HouseAdvert OfLandscape(int nextLevel)
    {
        // Number 0 is the landscape in which the player starts.
        var nextLandscape = (nextLevel - 1) / LandscapeLevels + 1;
        var firstSegment = nextLandscape * Landscape.Segments;
        var firstLevel = nextLandscape * LandscapeLevels + 1;
        var view = new Stagenode("View", Rect.Around(0, 0, PopupFrame.ContentWidth, ViewHeight)) { new Mask { Corner = 48 }, new Passage(firstSegment) };
        var name = CombinedText.FromTable($"landscape.{Landscape.At(firstSegment).Id.ToLowerInvariant()}");
        return new HouseAdvert(name, Phrases.AdvertLandscape(firstLevel), View: view);
    }

    public static HouseAdvert OfBoss(MainCharacterProfile boss, int level)
    {
        var name = Cast.NameOf(boss.Name);
        return new(name.ToUpper(), Phrases.AdvertBoss(name, level), boss.Image);
    }

    public static HouseAdvert OfBoard(BoardCosmetic board)
    {
        const float scale = 2.4f;
        var miniature = BoardLook.Find(board.Id).Miniature;
        // In wide windows, the board lies sideways, like that of a match.
        var picture = new Stagenode("Board", Rect.Around(default, miniature.Size))
        {
            new ResizesInWideWindows(static _ => Rect.Around(0, 0, 250, 197)), new Picture(miniature),
        };
        picture.Scale = new(scale);
        picture.ArtScale = scale;
        return new(
            CombinedText.FromTable(board.ItemName).ToUpper(),
            Phrases.AdvertBoard(board.UnlockLevel),
            View: new("View", Rect.Around(0, 0, PopupFrame.ContentWidth, ViewHeight)) { picture });
    }

    /// <summary>A view of a landscape that scrolls slowly.</summary>
    /// <param name="segment">The index of the landscape's first segment.</param>
    private sealed class Passage(int segment) : Stagelet
    {
        /// <summary>At this scale, the view shows as much as the game's own window.</summary>
        private const float ViewScale = .4f, Speed = 60;

        private readonly Scenery _scenery = new();
        private float _distance;

        protected override void Awake()
        {
            var view = new Stagenode("Landscape", Rect.Around(0, 0, Node.Size.X / ViewScale, Node.Size.Y / ViewScale)) { _scenery };
            view.Scale = new(ViewScale);
            Node.Add(view);
        }

        protected override void Update()
        {
            _distance += Stage.Clock.UnscaledDelta * Speed;
            // Start in the middle of the landscape, because it fades into others at both ends.
            var middleSegment = segment + Landscape.Segments / 2;
            _scenery.Show(middleSegment * Road.Width + _distance);
        }
    }
}
