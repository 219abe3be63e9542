using System.Numerics;
using System.Runtime.CompilerServices;

namespace Varnolo.Ui.Toolkit.Motion;

/// <summary>Values that a mover keeps for movements that cover a growing share of the remaining way with each step.</summary>
internal static class MoverSteps
{
    private sealed class Values
    {
        public Vector2 StartingPoint { get; set; }
        public Vector2 Unleaned { get; set; }
        public float InterpolationConstantMultiplied { get; set; }
    }

    private static readonly ConditionalWeakTable<Mover, Values> ValuesByMover = [];

    extension(Mover mover)
    {
        /// <summary>The position at which the move began.</summary>
        public Vector2 StartingPoint { get => ValuesOf(mover).StartingPoint; set => ValuesOf(mover).StartingPoint = value; }

        /// <summary>Where the node would be now if its way had no bend.</summary>
        public Vector2 Unleaned { get => ValuesOf(mover).Unleaned; set => ValuesOf(mover).Unleaned = value; }

        /// <summary>The share of the remaining way that the next step covers.</summary>
        public float InterpolationConstantMultiplied
        {
            get => ValuesOf(mover).InterpolationConstantMultiplied;
            set => ValuesOf(mover).InterpolationConstantMultiplied = value;
        }
    }

    private static Values ValuesOf(Mover mover) => ValuesByMover.GetOrCreateValue(mover);
}
