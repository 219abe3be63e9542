using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Members of <see cref="ColorSet"/> that the game doesn't use.</summary>
internal static class ColorSetExtensions
{
    extension(ColorSet colorSet)
    {
        /// <summary>
        /// Reads the colours from the palette, column by column and from the bottom up. Palettes are small images, so throws an exception if this one is large.
        /// </summary>
        public void AcquireColors()
        {
            const int maxStepsFromCorner = 50;
            colorSet.Colors.Clear();
            if (colorSet.Palette == null) return;
            for (var x = 0; x < colorSet.Palette.Width; x++)
            {
                for (var y = 0; y < colorSet.Palette.Height; y++)
                {
                    var stepsFromCorner = x + y;
                    if (stepsFromCorner >= maxStepsFromCorner) throw new InvalidOperationException("Palette image too large");
                    Color color = colorSet.Palette.GetPixel(x, colorSet.Palette.Height - 1 - y);
                    if (!colorSet.Colors.Contains(color)) colorSet.Colors.Add(color);
                }
            }
        }
    }
}
