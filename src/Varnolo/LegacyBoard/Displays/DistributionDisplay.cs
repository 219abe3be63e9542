using Varnolo.LegacyBoard.Scene;
using Varnolo.Match.Older;
using Varnolo.Match.Session;

namespace Varnolo.LegacyBoard.Displays;

/// <summary>Lights up the slots that the player's sow will reach. Each light goes out when the last stone for its slot has landed.</summary>
internal sealed class DistributionDisplay
{
    private readonly BoardAnimator _animator;

    /// <summary>The number of stones on their way to each slot, as numbered on the screen.</summary>
    private readonly int[] _expectedStones = new int[BoardState.SlotCount];

    private DistributionDisplay(BoardAnimator animator) => _animator = animator;

    /// <summary>Adds these lights to a board.</summary>
    public static void AddTo(BoardAnimator animator, IStoneLandingSource stones)
    {
        var display = new DistributionDisplay(animator);
        animator.OnStep += (step, _) => display.LightUp(step);
        stones.OnStoneLanding += landing => display.CountLanding(landing.SlotIndex);
    }

    private void LightUp(BoardStep step)
    {
        Array.Clear(_expectedStones);
        if (step.Kind != BoardStepKind.Sow || BoardRing.SideOf(step.Transfers[0].From) != _animator.PlayerSide) return;
        foreach (var transfer in step.Transfers)
        {
            var slot = _animator.Rotate(transfer.To);
            _expectedStones[slot]++;
            _animator.Skin.GetSlotAgent(slot).ShowSowHint();
        }
    }

    private void CountLanding(int slot)
    {
        if (_expectedStones[slot] == 0) return;
        _expectedStones[slot]--;
        if (_expectedStones[slot] == 0) _animator.Skin.GetSlotAgent(slot).ResetHints();
    }
}
