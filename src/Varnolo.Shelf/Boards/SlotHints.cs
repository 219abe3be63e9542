using Varnolo.Boards.Stones.Actions;
using static Varnolo.Core.Utilities.CoreU;

namespace Varnolo.Boards;

/// <summary>Another way to show players who take long the best pit. The levels' data calls this hint "YNWA".</summary>
public static class SlotHints
{
    extension(SlotAgent slot)
    {
        /// <summary>Makes the stones shake in turn.</summary>
        public void ShowYNWAStoneJiggle() => slot.SetStoneActions(static indexFraction => new StoneJiggleAction(
            staggerOffset: CosmeticRandom(-.06f, .06f) + indexFraction * .3f,
            duration: 2,
            scaleMultiplier: 1.12f,
            jiggleIntensity: .15f));
    }
}
