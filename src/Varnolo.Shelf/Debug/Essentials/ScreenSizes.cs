using System.Numerics;

namespace Varnolo.Debug.Essentials;

/// <summary>Converts between the sizes of screens, so that a flick can be compared with one on another screen.</summary>
internal static class ScreenSizes
{
    extension(Flick)
    {
        /// <summary>Converts a point on one screen to the corresponding point on a screen of another size.</summary>
        public static Vector2 ConvertPointToSpace(
            float pointX, float pointY, float pointSpaceWidth, float pointSpaceHeight, float targetSpaceWidth, float targetSpaceHeight) =>
            new(pointX / pointSpaceWidth * targetSpaceWidth, pointY / pointSpaceHeight * targetSpaceHeight);

        /// <summary>Returns a screen's physical width and height, such as in inches, in the unit of its diagonal.</summary>
        public static Vector2 PhysicalDiagonalToHeight(int pixelsWidth, int pixelsHeight, float diagonal)
        {
            var pixels = new Vector2(pixelsWidth, pixelsHeight);
            return pixels * (diagonal / pixels.Length());
        }
    }
}
