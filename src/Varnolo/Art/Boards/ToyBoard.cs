/*
 * Paints the whole toy face in layers: a pale vertical gradient, the mint band, the shapes down
 * the middle, and the gloss last so that it lies over the band. The table of shapes pairs a height
 * and colour with a function that builds the path around a given centre. Nothing is random, and
 * nothing is clipped here, so the outer half of the band's stroke falls outside the area.
 */
using SkiaSharp;

namespace Varnolo.Art.Boards;

/// <summary>A painted toy: glossy lacquer in soft colours, a band around it and a row of shapes down the middle.</summary>
internal static class ToyBoard
{
    private const float Corner = 150;

    private static readonly SKColor Mint = new(0x8E, 0xDC, 0xCB), Rose = new(0xF7, 0x9A, 0xA6), Butter = new(0xFF, 0xCF, 0x6B), Sky = new(0x8A, 0xC4, 0xF5), Lilac = new(0xC3, 0xA2, 0xF0);

    // Each stands between two pits; heights are shares of the slab.
    private static readonly (float Height, SKColor Colour, Func<SKPoint, SKPath> Shape)[] Shapes =
    [
        (.207f, Rose, Heart), (.324f, Butter, Star), (.441f, Sky, Ball), (.558f, Butter, Star), (.675f, Rose, Heart), (.792f, Lilac, Ball),
    ];

    public static void Paint(SKCanvas canvas, SKRect area)
    {
        using (var whole = Painters.Rounded(area, 0))
            Painters.Fill(canvas, whole, Painters.Vertical(area, new SKColor(0xFF, 0xF3, 0xE0), new SKColor(0xFF, 0xE6, 0xCF), new SKColor(0xF8, 0xD0, 0xBC)));
        PaintBand(canvas, area);
        foreach (var (height, colour, shape) in Shapes)
        {
            // The function hands over a new path, which is disposed after each round. On a slab
            // 1000 high, the first heart is centred 207 below the top.
            using var path = shape(new(area.MidX, area.Top + height * area.Height));
            Painters.Fill(canvas, path, SKShader.CreateColor(colour));
        }
        PaintGloss(canvas, area);
    }

    private static void PaintBand(SKCanvas canvas, SKRect area)
    {
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 36, Color = Mint };
        canvas.DrawRoundRect(area, Corner, Corner, paint);
    }

    // The evening lies on the lacquer as a soft white bow along the upper corners.
    private static void PaintGloss(SKCanvas canvas, SKRect area)
    {
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 3);
        // The gradient covers only the top 330 units, so the bow is drawn all the way round but
        // fades out below the upper corners. Only the rectangle's vertical extent matters, hence
        // the zero width.
        using var fading = Painters.Vertical(SKRect.Create(0, area.Top, 0, 330), SKColors.White.WithAlpha(230), SKColors.White.WithAlpha(0));
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 9, StrokeCap = SKStrokeCap.Round, Shader = fading, MaskFilter = blur };
        // The radius shrinks by the same 13 as the rectangle, which keeps the bow parallel to the
        // band. Its stroke lies 8.5 to 17.5 units inside the edge, before blurring, and so within
        // the band's inner 18.
        var bow = SKRect.Inflate(area, -13, -13);
        canvas.DrawRoundRect(bow, Corner - 13, Corner - 13, paint);
    }

    private static SKPath Star(SKPoint centre) => Painters.Star(centre, 27, 5, .52f);

    private static SKPath Ball(SKPoint centre) => Painters.Rounded(SKRect.Create(centre.X - 18, centre.Y - 18, 36, 36), 18);

    private static SKPath Heart(SKPoint centre) => Painters.Heart(centre, 24);
}
