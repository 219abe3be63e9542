using Varnolo.Boards.Stones.Actions;
using static Varnolo.Core.Utilities.CoreU;

namespace Varnolo.Boards;

/// <summary>
/// Members of <see cref="SlotAgent"/> that the game doesn't use. Most of them start and stop the parts of the hint for players who take long, which shows
/// the best pit. The levels' data calls this hint "YNWA".
/// </summary>
public static class SlotHints
{
    extension(SlotAgent slot)
    {
        public bool IsCaptureOutlineAnimationPlaying => slot.CaptureOutlineAnimation?.IsPlaying == true;

        public void ResetExtraMoveHints() => slot.ExtraMoveHint?.Active = false;
        public void ResetCaptureHints() => slot.CaptureHint?.Active = false;

        public void ShowYNWAHint() => slot.StartBlinking();
        public void ResetYNWAHints() => slot.StopBlinking();
        public void ShowYNWAStoneHop() => slot.StartHopping();

        /// <summary>Makes the stones shake in turn.</summary>
        public void ShowYNWAStoneJiggle() => slot.SetStoneActions(static indexFraction => new StoneJiggleAction(
            staggerOffset: CosmeticRandom(-.06f, .06f) + indexFraction * .3f,
            duration: 2,
            scaleMultiplier: 1.12f,
            jiggleIntensity: .15f));

        public void ResetYNWAStoneAnimations() => slot.StopStones();
    }
}
