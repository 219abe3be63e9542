using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Events;

/// <summary>The picture of an event or offer above the map, with a line of text and the remaining time below it.</summary>
internal sealed class AccessPointSign
{
    /// <summary>The vertical positions of the picture's centre and the text's upper edge, relative to the centre of the sign.</summary>
    internal const float PictureY = 39, TextTop = 1;

    private const float Width = 140, LineHeight = 46, TwoLinesHeight = 88;

    private readonly Picture _picture = new() { CatchesInput = true };
    private readonly ClipPlayer _bump = new(Motions.Bump);
    private readonly Label _line = new(Typography.Plain with { Size = 36 }) { Fit = TextFit.Shrink };
    private readonly Countdown _countdown = new() { HasGroove = false, IsPlain = true };
    private readonly Stagenode _foot, _linePlace, _clockPlace, _tag;

    /// <param name="parts">The components that update the sign and handle taps on it.</param>
    public AccessPointSign(string name, Sprite picture, CombinedText tag, params ReadOnlySpan<Stagelet> parts)
    {
        _picture.Sprite = picture;
        PictureNode = new("Picture", Rect.Around(0, PictureY, 108, 108)) { _picture, _bump };
        _linePlace = new("Line", Rect.Around(0, 0, Width - 24, LineHeight)) { _line };
        _clockPlace = new("Clock", Rect.Around(0, 0, Width, 72)) { _countdown };
        _foot = new("Foot") { new Picture(SlabArt.SmallSocket), _linePlace, _clockPlace };
        _tag = new Tag(tag).In(Rect.Around(0, TextTop - 24, Width, 52));
        Node = new(name, Rect.Around(default, AccessPointsView.Size)) { PictureNode, _foot, _tag };
        foreach (var part in parts) Node.Add(part);
        Node.Active = false;
    }

    public Stagenode Node { get; }

    /// <summary>The picture's node, which is the target of flying stars.</summary>
    public Stagenode PictureNode { get; }

    public void Bump() => _bump.Play();

    /// <summary>Shows an active event, with its progress and the remaining time.</summary>
    /// <param name="end">When the event ends, or the default value if it doesn't.</param>
    public void ShowRunning(CombinedText line, DateTime end, Action? ended)
    {
        var hasLine = !line.IsEmpty;
        var hasClock = end != default;
        Node.Active = true;
        _tag.Active = false;
        _foot.Active = hasLine || hasClock;
        _linePlace.Active = hasLine;
        _clockPlace.Active = hasClock;
        _line.Phrase = line;
        var height = hasLine && hasClock ? TwoLinesHeight : LineHeight;
        _foot.Size = new(Width, height);
        _foot.Position = new(0, TextTop - height / 2);
        _linePlace.Position = new(0, (height - LineHeight) / 2);
        // Move the time slightly closer to the line above it.
        var clockShift = hasLine ? 3 : 0;
        _clockPlace.Position = new(0, (LineHeight - height) / 2 + clockShift);
        _countdown.TimeLeft = hasClock ? () => end - GameClock.UtcNow : null;
        _countdown.Ended = ended;
    }

    /// <summary>Shows that a reward is ready.</summary>
    public void ShowComplete()
    {
        Node.Active = true;
        _tag.Active = true;
        _foot.Active = false;
        _countdown.TimeLeft = null;
        Bump();
    }

    public void Hide()
    {
        Node.Active = false;
        _countdown.TimeLeft = null;
    }
}
