using System.Numerics;

namespace Varnolo.Ui.Toolkit.Motion;

/// <summary>Values that the mover keeps for movements that cover a growing share of the remaining way with each step. The game has no such movement yet.</summary>
public sealed partial class Mover
{
    /// <summary>The position at which the move began.</summary>
    public Vector2 StartingPoint { get; set; }

    /// <summary>Where the node would be now if its way had no bend.</summary>
    public Vector2 Unleaned { get; set; }

    /// <summary>The share of the remaining way that the next step covers.</summary>
    public float InterpolationConstantMultiplied { get; set; }
}
