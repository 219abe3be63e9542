using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Events;

/// <summary>What an event or offer shows of itself at the side of the map: its picture, a line across the foot, and below that the time that is left.</summary>
internal sealed class SideSign
{
    private const float Width = 160, High = 176, Clock = 52, LineAt = -60 + Clock / 2, ClockAt = -High / 2;

    private readonly Picture _picture = new() { CatchesInput = true };
    private readonly ClipPlayer _bump = new(Motions.Bump);
    private readonly Label _line = new(Words.Plain with { Size = 38 }) { Fit = TextFit.Shrink };
    private readonly Countdown _countdown = new();
    private readonly Stagenode _thing, _linePlace, _clockPlace, _tag;

    /// <param name="parts">The access point itself and its button.</param>
    public SideSign(string name, Sprite picture, CombinedText tag, params ReadOnlySpan<Stagelet> parts)
    {
        _picture.Sprite = picture;
        _thing = new("Thing", Rect.Around(0, 12 + Clock / 2, 136, 136)) { _picture, _bump };
        _linePlace = new("Line", Rect.Around(0, LineAt, Width, 48)) { new Picture(SlabArt.Groove), new Stagenode("Words", Rect.Around(0, 0, Width - 28, 48)) { _line } };
        _clockPlace = new("Clock", Rect.Around(0, ClockAt, Width, Clock - 8)) { _countdown };
        _tag = new Tag(tag).In(Rect.Around(0, LineAt, 152, 56));
        Node = new(name, Rect.Around(0, 0, Width, High + Clock)) { _thing, _linePlace, _clockPlace, _tag };
        foreach (var part in parts) Node.Add(part);
        Node.Active = false;
    }

    public Stagenode Node { get; }

    /// <summary>Where things fly to.</summary>
    public Stagenode Thing => _thing;

    public void Bump() => _bump.Play();

    /// <summary>Something runs: how far it is, and how long it still does.</summary>
    /// <param name="end">The smallest time for none.</param>
    public void ShowRunning(CombinedText line, DateTime end, Action? ended)
    {
        (Node.Active, _tag.Active, _linePlace.Active, _clockPlace.Active) = (true, false, !line.IsEmpty, end != default);
        _line.Says = line;
        _clockPlace.Position = new(0, line.IsEmpty ? LineAt : ClockAt);
        _countdown.Left = end == default ? null : () => end - GameClock.UtcNow;
        _countdown.Ended = ended;
    }

    /// <summary>Something waits to be taken.</summary>
    public void ShowComplete()
    {
        (Node.Active, _tag.Active, _linePlace.Active, _clockPlace.Active, _countdown.Left) = (true, true, false, false, null);
        Bump();
    }

    public void Hide() => (Node.Active, _countdown.Left) = (false, null);
}
