using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Parts;

namespace Varnolo.Ui.Results.Chests;

/// <summary>Where a card is. Its position is relative to the centre of the canvas.</summary>
internal readonly record struct CardPlace(Vector2 Position, float Degrees, float Scale)
{
    /// <summary>Small cards use the same art as those in full size, because they get smaller while they're visible.</summary>
    public float ArtScale => Math.Max(1, Scale);
}

/// <summary>The cards from a chest. The latest one is in the middle, and the others are small beside it. In wide windows, all are in a row and large.</summary>
internal sealed class CardRow : Stagelet
{
    private const float MaxScale = 1.2f;

    /// <summary>The place of the latest card.</summary>
    private static readonly CardPlace Middle = new(Grid.Box(276, 160, 528, 704).Center, Degrees: 0, Scale: 1);

    /// <summary>The places of the cards before it.</summary>
    private static readonly CardPlace[] Sides =
    [
        BuildSide(left: 32, top: 808, degrees: 8), BuildSide(left: 816, top: 808, degrees: -8),
        BuildSide(left: 20, top: 470, degrees: 5), BuildSide(left: 828, top: 470, degrees: -5),
        BuildSide(left: 32, top: 132, degrees: 8), BuildSide(left: 816, top: 132, degrees: -8),
    ];

    private readonly List<CardDisplay> _cards = [];
    private Rect _window;
    private int _chestSize;

    /// <summary>Adds a card that rises out of the chest. The others make room for it.</summary>
    /// <param name="chestSize">The number of cards in the chest.</param>
    public CardDisplay Add(PrizeFace prize, int chestSize)
    {
        var card = new CardDisplay(prize);
        _cards.Add(card);
        _chestSize = chestSize;
        _window = Stage.View.Visible;
        Node.Add(card.Build());
        card.RiseTo(FindPlace(_cards.Count - 1));
        Arrange();
        return card;
    }

    /// <summary>Returns the art of a chest's cards in their final size, so that it can be painted before they appear.</summary>
    public static Stagenode BuildArt(IReadOnlyList<PrizeFace> prizes, Rect window)
    {
        var art = new Stagenode("Cards") { prizes.Select(CardDisplay.BuildFace) };
        if (window.IsWide) art.ArtScale = FindPlaceInRow(0, 1, prizes.Count, window).ArtScale;
        return art;
    }

    /// <summary>Lets all cards fly away.</summary>
    public void Leave()
    {
        for (var i = 0; i < _cards.Count; i++) _cards[i].Leave(.04f * (_cards.Count - 1 - i));
        _cards.Clear();
    }

    public void Clear()
    {
        _cards.Clear();
        foreach (var card in Node.Children.ToArray()) card.DestroyNow();
    }

    protected override void Update()
    {
        if (_window == Stage.View.Visible) return;
        _window = Stage.View.Visible;
        Arrange();
    }

    private void Arrange()
    {
        for (var i = 0; i < _cards.Count; i++) _cards[i].MoveTo(FindPlace(i));
    }

    private CardPlace FindPlace(int index)
    {
        if (_window.IsWide) return FindPlaceInRow(index, _cards.Count, _chestSize, _window);
        return index == _cards.Count - 1 ? Middle : Sides[index % Sides.Length];
    }

    private static CardPlace FindPlaceInRow(int index, int cardCount, int chestSize, Rect window)
    {
        var widthWithGap = Math.Min(MaxScale * CardDisplay.Size.X + Grid.Gap, (window.Width - 2 * Grid.Margin) / chestSize);
        // The row is slightly bent, like cards in a hand.
        var stepsFromMiddle = index - (cardCount - 1) / 2f;
        var offset = new Vector2(stepsFromMiddle * widthWithGap, -10 * stepsFromMiddle * stepsFromMiddle);
        return new(Middle.Position + offset, Degrees: -1.5f * stepsFromMiddle, (widthWithGap - Grid.Gap) / CardDisplay.Size.X);
    }

    private static CardPlace BuildSide(float left, float top, float degrees)
    {
        const float width = 232, height = 310;
        return new(Grid.Box(left, top, width, height).Center, degrees, width / CardDisplay.Size.X);
    }
}
