using System.Numerics;
using Stagix;

namespace Varnolo.Core.Utilities;

// Viewport positions are fractions of the window: 0 is the left or lower edge, 1 the right or upper one.
internal static partial class MathfxExtensions
{
    extension(Mathfx)
    {
        public static Vector2 ViewportToCanvasPosition(Stagenode canvas, Vector2 viewportPos) => canvas.Size * (viewportPos - canvas.Pivot);

        public static Vector2 WorldToCanvasPosition(Stagenode canvas, Viewport camera, Vector2 worldPos)
        {
            var pixel = camera.ToPixel(worldPos);
            return Mathfx.ViewportToCanvasPosition(canvas, new(pixel.X / camera.PixelWidth, 1 - pixel.Y / camera.PixelHeight));
        }

        public static Vector2 CanvasToWorldPosition(Stagenode canvas, Viewport camera, Vector2 canvasLocalPos)
        {
            var viewportPos = canvasLocalPos / canvas.Size + canvas.Pivot;
            return camera.ToWorld(new(viewportPos.X * camera.PixelWidth, (1 - viewportPos.Y) * camera.PixelHeight));
        }

        /// <summary>Returns the corners in scene units, in this order: lower left, upper left, upper right, lower right.</summary>
        public static Vector2[] GetRectTransformCorners(Stagenode transform)
        {
            var corners = new Vector2[4];
            transform.GetWorldCorners(corners);
            return corners;
        }

        public static Vector2 GetRectTransformWorldSize(Stagenode transform)
        {
            Span<Vector2> corners = stackalloc Vector2[4];
            transform.GetWorldCorners(corners);
            return corners[2] - corners[0];
        }
    }
}
