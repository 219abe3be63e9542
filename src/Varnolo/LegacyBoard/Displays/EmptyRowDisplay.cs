/*
 * Lights up one slot after another once the animator reports an empty side. The event handler sets
 * the range, and Update walks through it until both indices are equal, which is also the idle
 * state before the first event.
 */
using Stagix;
using Varnolo.LegacyBoard.Scene;
using Varnolo.Match.Older;

namespace Varnolo.LegacyBoard.Displays;

/// <summary>Plays a ripple of light along the pits of a side that has run empty.</summary>
internal sealed class EmptyRowDisplay : Stagelet
{
    private const float RippleDelay = .1f;

    private readonly BoardAnimator _animator;
    private int _nextSlot, _endSlot;
    private double _nextTime;

    public EmptyRowDisplay(BoardAnimator animator)
    {
        _animator = animator;
        animator.OnEmptySide += firstSlot =>
        {
            _nextSlot = firstSlot;
            // The end is exclusive. A new event restarts the ripple from its own first slot.
            _endSlot = firstSlot + BoardState.PitsPerSide;
            _nextTime = 0;
        };
    }

    protected override void Update()
    {
        if (_nextSlot == _endSlot || Stage.Clock.Time < _nextTime) return;
        _animator.Skin.GetSlotAgent(_nextSlot).PlayEmptySlotAnimation();
        _nextSlot++;
        _nextTime = Stage.Clock.Time + RippleDelay;
    }
}
