using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Members of <see cref="ColorSet"/> that the game doesn't use.</summary>
internal static class ColorSetExtensions
{
    extension(ColorSet colorSet)
    {
        /// <summary>Reads the colours from the palette, column by column and from the bottom up.</summary>
        public void AcquireColors()
        {
            colorSet.Colors.Clear();
            if (colorSet.Palette is not { } palette) return;
            for (var x = 0; x < palette.Width; x++)
            {
                for (var y = 0; y < palette.Height; y++)
                {
                    // A palette has one pixel for each colour, so a large image must be a mistake.
                    if (x + y >= 50) throw new InvalidOperationException("Palette image too large");
                    Color color = palette.GetPixel(x, palette.Height - 1 - y);
                    if (!colorSet.Colors.Contains(color)) colorSet.Colors.Add(color);
                }
            }
        }
    }
}
