using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Players.SaveGame;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results;

/// <summary>The player's lives after a lost level. One of them drops out of the row, unless lives are infinite.</summary>
internal sealed class LivesLine : Widget
{
    private const float HeartSpacing = 112, HeartSize = 96;

    /// <summary>The maximum length to which bought lives can extend the row. Players can have more lives than that.</summary>
    private const int MaxHearts = 10;

    private static readonly Clip Loss = new(
        new(ClipProperty.Scale, new(new(0, 1), new(.12f, 1.25f), new(.5f, .6f))),
        new(ClipProperty.Y, new(new(0, 0), new(.12f, 18), new(.5f, -120, InSlope: -500))),
        new(ClipProperty.Rotation, Curve.Between(0, -35, .5f)),
        new(ClipProperty.Opacity, new(new(0, 1), new(.25f, 1), new(.5f, 0))));

    private static readonly Color EmptyColor = new(.32f, .26f, .5f, .8f);

    private readonly Stagenode _hearts = new("Hearts"), _infinite = new("Endless") { Active = false }, _time = new("Time", Rect.Around(120, 0, 280, 96));
    private ClipPlayer? _lossAnimation;

    public override Vector2 PreferredSize => new(680, 128);

    public void Clear()
    {
        _hearts.Active = false;
        _infinite.Active = false;
    }

    /// <summary>Shows the lives as they were before the level was lost.</summary>
    /// <param name="lives">The current lives.</param>
    public void Prepare(LivesSnapshot lives, int maxLives, bool hasLostOne = true) => Show(lives, maxLives, hasLostOne);

    /// <summary>Updates the row when the player has received more lives.</summary>
    public void Refresh(LivesSnapshot lives, int maxLives)
    {
        if (_hearts.Active || _infinite.Active) Show(lives, maxLives, hasLostOne: false);
    }

    public void Lose() => _lossAnimation?.Play();

    private void Show(LivesSnapshot lives, int maxLives, bool hasLostOne)
    {
        _hearts.Active = !lives.IsInfinite;
        _infinite.Active = lives.IsInfinite;
        ShowTime(lives.InfiniteRemainingDuration);
        var previousLives = hasLostOne ? lives.Count + 1 : lives.Count;
        // There is a place for every regular life, even if the player doesn't have it.
        var placeCount = Math.Max(maxLives, Math.Min(previousLives, MaxHearts));
        var heartCount = Math.Min(previousLives, placeCount);
        ShowHearts(heartCount, placeCount, hasLostOne);
    }

    /// <summary>Shows how much longer the player has infinite lives.</summary>
    private void ShowTime(TimeSpan timeLeft)
    {
        foreach (var previousTime in _time.Children.ToArray()) previousTime.DestroyNow();
        if (timeLeft <= TimeSpan.Zero) return;
        var countdown = new CountdownText(timeLeft, static time => time) { Style = Typography.Bold(FontSize.Title), Align = TextAlign.Left };
        _time.Add(countdown.In(Rect.Around(default, _time.Size)));
    }

    /// <summary>Fills the row with hearts and then empty places. If a life was lost, it is the last heart, which drops out later.</summary>
    private void ShowHearts(int heartCount, int placeCount, bool hasLostOne)
    {
        foreach (var heart in _hearts.Children.ToArray()) heart.DestroyNow();
        _lossAnimation = null;
        var scale = Math.Min(1, PreferredSize.X / (placeCount * HeartSpacing));
        var size = HeartSize * scale;
        for (var i = 0; i < placeCount; i++)
        {
            var x = (i - (placeCount - 1) / 2f) * HeartSpacing * scale;
            var slot = new Stagenode("Life", Rect.Around(x, 0, size, size))
            {
                new Stagenode("Gone") { new Picture(TreasureArt.Heart) { Color = EmptyColor } }.Fill(),
            };
            var isLost = hasLostOne && i == heartCount - 1;
            if (isLost)
            {
                _lossAnimation = new(Loss);
                slot.Add(new Stagenode("Lost", Rect.Around(0, 0, size, size)) { new Picture(TreasureArt.Heart), _lossAnimation });
            }
            else if (i < heartCount) slot.Add(new Stagenode("Heart") { new Picture(TreasureArt.Heart) }.Fill());
            _hearts.Add(slot);
        }
    }

    protected override void Build()
    {
        Node.Add(_hearts);
        _infinite.Add(new Stagenode("Heart", Rect.Around(-100, 0, 120, 120)) { new Picture(TreasureArt.EndlessHeart) });
        _infinite.Add(_time);
        Node.Add(_infinite);
    }
}
