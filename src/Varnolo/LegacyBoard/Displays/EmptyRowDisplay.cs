using Stagix;
using Varnolo.LegacyBoard.Scene;
using Varnolo.Match.Older;

namespace Varnolo.LegacyBoard.Displays;

/// <summary>Plays a ripple of light along the pits of a side that has run empty.</summary>
internal sealed class EmptyRowDisplay : Stagelet
{
    private const float RippleDelay = .1f;

    private readonly BoardAnimator _show;
    private int _next, _end;
    private double _nextTime;

    public EmptyRowDisplay(BoardAnimator show)
    {
        _show = show;
        show.OnEmptySide += first =>
        {
            _next = first;
            _end = first + BoardState.Pits;
            _nextTime = 0;
        };
    }

    protected override void Update()
    {
        if (_next == _end || Stage.Clock.Time < _nextTime) return;
        _show.Skin.GetSlotAgent(_next++).PlayEmptySlotAnimation();
        _nextTime = Stage.Clock.Time + RippleDelay;
    }
}
