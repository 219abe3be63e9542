using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Members of <see cref="ColorSet"/> that the game doesn't use.</summary>
internal static class ColorSetExtensions
{
    extension(ColorSet colorSet)
    {
        /// <summary>
        /// Reads the colours from the image, column by column and from the bottom up. Throws an exception if the image is obviously no palette.
        /// </summary>
        public void AcquireColors()
        {
            const int maxDistanceFromCorner = 50;
            colorSet.Colors.Clear();
            if (colorSet.Palette == null) return;
            for (var x = 0; x < colorSet.Palette.Width; x++)
            {
                for (var y = 0; y < colorSet.Palette.Height; y++)
                {
                    if (x + y >= maxDistanceFromCorner) throw new InvalidOperationException("Palette image too large");
                    Color color = colorSet.Palette.GetPixel(x, colorSet.Palette.Height - 1 - y);
                    if (!colorSet.Colors.Contains(color)) colorSet.Colors.Add(color);
                }
            }
        }
    }
}
