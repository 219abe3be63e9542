using SkiaSharp;
using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Shows an avatar over its node's rectangle, alive. Hats and shoulders reach beyond it.</summary>
public sealed class AvatarFigure : Graphic
{
    /// <summary>How far an avatar reaches beyond its frame, as a share of the frame.</summary>
    public const float Reach = .5f;

    internal const float Bleed = 1;

    private static readonly SKColor Shade = new(0x4A, 0x31, 0x91);

    private readonly Painting _paintShapes;

    public AvatarFigure() => _paintShapes = PaintShapes;

    public AvatarControl? Avatar { get; set; }

    /// <summary>One light from above over all that is painted so far, so that flat shapes become a body.</summary>
    public static void PaintLight(SKCanvas canvas)
    {
        using var light = SKShader.CreateRadialGradient(new(-.15f, -.55f), 1.6f, [SKColors.White.WithAlpha(60), SKColors.White.WithAlpha(0), Shade.WithAlpha(0), Shade.WithAlpha(60)], [0, .4f, .5f, 1], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = light, BlendMode = SKBlendMode.SrcATop };
        canvas.DrawRect(-2, -2, 4, 4, paint);
    }

    protected override void Draw(DrawList list) { }

    private void PaintShapes(SKCanvas canvas, Color color) { }
}
