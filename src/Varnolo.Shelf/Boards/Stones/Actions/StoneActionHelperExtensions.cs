namespace Varnolo.Boards.Stones.Actions;

/// <summary>Members of <see cref="StoneActionHelper"/> that the game doesn't use.</summary>
internal static class StoneActionHelperExtensions
{
    extension(StoneActionHelper)
    {
        public static void ApplyRotation(StoneEntityAgent agent, float progress, float rotationAmount, float initialRotation) =>
            agent.Rotation = initialRotation + progress * rotationAmount;
    }
}
