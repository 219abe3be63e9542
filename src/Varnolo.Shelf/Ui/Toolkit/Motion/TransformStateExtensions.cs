namespace Varnolo.Ui.Toolkit.Motion;

internal static class TransformStateExtensions
{
    extension(TransformState)
    {
        /// <summary>The default for code that moves nodes: all three properties.</summary>
        public static TransformStateAffect FullAffect => TransformStateAffect.Full;
    }

    extension(TransformState state)
    {
        /// <summary>Combines two states in world coordinates. Scales are multiplied.</summary>
        public TransformState Add(TransformState other) =>
            new(state.Location + other.Location, state.Rotation + other.Rotation, state.Scale * other.Scale, Space.World);

        /// <summary>Multiplies a state in world coordinates. The rotation is taken as the shorter way round, so 350° count as −10°.</summary>
        public TransformState ScaleBy(float factor) =>
            new(state.Location * factor, MathF.IEEERemainder(state.Rotation, 360) * factor, state.Scale * factor, Space.World);
    }
}
