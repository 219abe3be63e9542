using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>Members of <see cref="LightArt"/> that the game doesn't use.</summary>
internal static class LightArtExtensions
{
    extension(LightArt)
    {
        /// <summary>The trail of an object that flies upwards.</summary>
        public static Sprite Trail(SKColor colour) => new((canvas, area) =>
        {
            using var builder = new SKPathBuilder();
            builder.MoveTo(area.Left, area.Top);
            builder.QuadTo(area.MidX - area.Width * .1f, area.MidY, area.MidX, area.Bottom);
            builder.QuadTo(area.MidX + area.Width * .1f, area.MidY, area.Right, area.Top);
            builder.Close();
            using var tail = builder.Detach();
            Painters.Fill(canvas, tail, Painters.Vertical(area, colour.Toward(SKColors.White, .5f).WithAlpha(190), colour.WithAlpha(0)));
        });
    }
}
