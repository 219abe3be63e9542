using System.Numerics;
using Stagix;

namespace Varnolo.Core.Utilities;

/// <summary>Members of <see cref="Mathfx"/> that the game doesn't use.</summary>
internal static partial class MathfxExtensions
{
    extension(Mathfx)
    {
        /// <summary>Eases in and out.</summary>
        public static float Hermite(float start, float end, float value) => Mathfx.Ease(start, end, value * value * (3 - 2 * value));

        /// <summary>Eases out.</summary>
        public static float Sinerp(float start, float end, float value) => Mathfx.Ease(start, end, MathF.Sin(value * MathF.PI / 2));

        /// <summary>Eases in.</summary>
        public static float Coserp(float start, float end, float value) => Mathfx.Ease(start, end, 1 - MathF.Cos(value * MathF.PI / 2));

        /// <summary>
        /// Unlike the others, goes from the end to the start, stays there for half the time (while the sine is negative), and returns to the end.
        /// </summary>
        public static float SmoothSin(float start, float end, float value) => Mathfx.Ease(start, end, MathF.Sin(MathF.PI / 2 + 2 * value * MathF.PI));

        /// <summary>Rises from 0 at <paramref name="min"/> to 1 at <paramref name="max"/>, with a smooth start and end.</summary>
        public static float SmoothStep(float min, float max, float x)
        {
            var v = (Math.Clamp(x, min, max) - min) / (max - min);
            return v * v * (3 - 2 * v);
        }

        /// <summary>Returns the height of a ball that bounces lower and faster each time and comes to rest at 1.</summary>
        public static float Bounce(float x) => MathF.Abs(MathF.Sin(6.28f * (x + 1) * (x + 1)) * (1 - x));

        /// <summary>Interpolates between two angles in degrees, in the shorter direction.</summary>
        public static float Clerp(float start, float end, float value) => start + Mathfx.GetShorterTurn(start, end) * value;

        /// <summary>
        /// Approaches a target at a speed that doesn't depend on the frame rate. After one second, <paramref name="smoothing"/> of the distance is left.
        /// </summary>
        /// <param name="snapEpsilon">The distance below which the result is the target itself.</param>
        public static float Damp(float source, float target, float smoothing, float dt, float snapEpsilon)
        {
            var result = float.Lerp(source, target, Mathfx.GetCoveredFraction(smoothing, dt));
            return MathF.Abs(result - target) < snapEpsilon ? target : result;
        }

        public static Vector2 Damp(Vector2 source, Vector2 target, float smoothing, float dt) =>
            Vector2.Lerp(source, target, Mathfx.GetCoveredFraction(smoothing, dt));
        public static Vector3 Damp(Vector3 source, Vector3 target, float smoothing, float dt) =>
            Vector3.Lerp(source, target, Mathfx.GetCoveredFraction(smoothing, dt));
        public static Vector4 Damp(Vector4 source, Vector4 target, float smoothing, float dt) =>
            Vector4.Lerp(source, target, Mathfx.GetCoveredFraction(smoothing, dt));
        public static Color Damp(Color source, Color target, float smoothing, float dt) => Color.Lerp(source, target, Mathfx.GetCoveredFraction(smoothing, dt));

        public static Quaternion Damp(Quaternion source, Quaternion target, float smoothing, float dt) =>
            Quaternion.Lerp(source, target, Mathfx.GetCoveredFraction(smoothing, dt));

        private static float GetShorterTurn(float start, float end) => (end - start) switch
        {
            < -180 => 360 - start + end,
            > 180 => -(360 - end + start),
            var turn => turn,
        };

        private static float Ease(float start, float end, float progress) => start + (end - start) * Math.Clamp(progress, 0, 1);

        private static float GetCoveredFraction(float smoothing, float dt) => Math.Clamp(1 - MathF.Pow(smoothing, dt), 0, 1);
    }
}
