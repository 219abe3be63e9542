using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Players.SaveGame;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results;

/// <summary>The player's lives after a lost level. One of them drops out of the row, unless lives are infinite.</summary>
internal sealed class LivesLine : Widget
{
    private const float Step = 112, Side = 96;

    /// <summary>Players who bought lives before they had run out may have more than usual. The row shows at most this many.</summary>
    private const int MaxHearts = 10;

    private static readonly Clip Loss = new(
        new(ClipProperty.Scale, new(new(0, 1), new(.12f, 1.25f), new(.5f, .6f))),
        new(ClipProperty.Y, new(new(0, 0), new(.12f, 18), new(.5f, -120, -500, 0))),
        new(ClipProperty.Rotation, Curve.Between(0, -35, .5f)),
        new(ClipProperty.Opacity, new(new(0, 1), new(.25f, 1), new(.5f, 0))));

    private static readonly Color Gone = new(.32f, .26f, .5f, .8f);

    private readonly Stagenode _hearts = new("Hearts"), _endless = new("Endless") { Active = false };
    private readonly Label _time = new(Typography.Bold(Typography.Title)) { Align = TextAlign.Left };
    private ClipPlayer? _lost;

    public override Vector2 PreferredSize => new(680, 128);

    public void Clear()
    {
        _hearts.Active = false;
        _endless.Active = false;
    }

    /// <summary>Shows the lives as they were before the level was lost.</summary>
    /// <param name="lives">The current lives.</param>
    public void Prepare(LivesSnapshot lives, int most, bool hasLostOne = true) => Show(lives, most, hasLostOne);

    /// <summary>Called when the player has received more lives.</summary>
    public void Refresh(LivesSnapshot lives, int most)
    {
        if (_hearts.Active || _endless.Active) Show(lives, most, hasLostOne: false);
    }

    public void Lose() => _lost?.Play();

    private void Show(LivesSnapshot lives, int most, bool hasLostOne)
    {
        _hearts.Active = !lives.IsInfinite;
        _endless.Active = lives.IsInfinite;
        _time.Phrase = lives.InfiniteRemainingDuration > TimeSpan.Zero ? Numbers.Write(lives.InfiniteRemainingDuration) : null;
        foreach (var heart in _hearts.Children.ToArray()) heart.DestroyNow();
        _lost = null;
        var lost = hasLostOne ? 1 : 0;
        var places = Math.Max(most, Math.Min(MaxHearts, lives.Count + lost));
        var left = Math.Min(lives.Count, places - lost);
        var size = Math.Min(1, PreferredSize.X / (places * Step));
        for (var i = 0; i < places; i++)
        {
            var place = new Stagenode("Life", Rect.Around((i - (places - 1) / 2f) * Step * size, 0, Side * size, Side * size))
            {
                new Stagenode("Gone") { new Picture(TreasureArt.Heart) { Color = Gone } }.Fill(),
            };
            if (i < left) place.Add(new Stagenode("Heart") { new Picture(TreasureArt.Heart) }.Fill());
            if (hasLostOne && i == left)
            {
                _lost = new(Loss);
                var heart = new Stagenode("Lost", Rect.Around(0, 0, Side * size, Side * size)) { new Picture(TreasureArt.Heart), _lost };
                place.Add(heart);
            }
            _hearts.Add(place);
        }
    }

    protected override void Build()
    {
        Node.Add(_hearts);
        _endless.Add(new Stagenode("Heart", Rect.Around(-100, 0, 120, 120)) { new Picture(TreasureArt.EndlessHeart) });
        _endless.Add(new Stagenode("Time", Rect.Around(120, 0, 280, 96)) { _time });
        Node.Add(_endless);
    }
}
