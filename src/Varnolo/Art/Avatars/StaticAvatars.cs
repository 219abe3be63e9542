using SkiaSharp;
using Stagix;
using Varnolo.Avatars.Rig;

namespace Varnolo.Art.Avatars;

/// <summary>Avatars that don't move. Each combination of look and size is painted only once.</summary>
public static class StaticAvatars
{
    /// <summary>The scale of a person in a frame.</summary>
    public const float Scale = 1.06f;

    private static readonly SpriteSet<(Outfit Outfit, SKColor Frame, Mood Mood, AvatarScene Scene)> Portraits = new(static look =>
        new((canvas, area) => PaintPortrait(canvas, area, look.Outfit, look.Frame, look.Mood, look.Scene)) { Bleed = 24 });

    private static readonly SpriteSet<(SKColor Frame, AvatarScene Scene, bool HasShadow)> Frames = new(static look => new((canvas, area) =>
    {
        PaintBackground(canvas, area, look.Scene, look.HasShadow);
        PaintRing(canvas, area, look.Frame);
    }) { Bleed = 24 });

    private static readonly SpriteSet<(Outfit Outfit, AvatarScene Scene)> Bosses = new(static look =>
        new((canvas, area) => PaintBoss(canvas, area, look.Outfit, look.Scene)) { Bleed = 120 });

    private static readonly SpriteSet<(string Piece, Color Skin, Color? Colour)> Tiles = new(static look => new((canvas, area) =>
    {
        var view = AvatarPieces.ViewOf(look.Piece);
        canvas.SaveLayer();
        canvas.Save();
        canvas.Translate(area.MidX, area.MidY);
        canvas.Scale(area.Width / 2 * view.Scale * 1.14f);
        canvas.Translate(0, -view.Middle);
        PaintBust(canvas, AvatarPieces.TryOn(look.Piece, look.Skin, look.Colour));
        canvas.Restore();
        // Fade out the lower edge, so that the shoulders aren't visibly cut off.
        using var fade = Painters.Vertical(area with { Top = area.Bottom - area.Height * .2f }, SKColors.White, SKColors.White.WithAlpha(0));
        using var paint = new SKPaint { BlendMode = SKBlendMode.DstIn, Shader = fade };
        canvas.DrawRect(SKRect.Inflate(area, area.Width, area.Height), paint);
        canvas.Restore();
    }) { Bleed = 22 });

    private static readonly SpriteSet<(Outfit Outfit, Mood Mood)> Busts = new(static look => new((canvas, area) =>
    {
        canvas.Save();
        canvas.ClipRect(new(area.Left - 100, area.Top - 100, area.Right + 100, area.Bottom));
        MoveToFrame(canvas, area, scale: 1);
        PaintBust(canvas, look.Outfit, look.Mood);
        canvas.Restore();
    }) { Bleed = 100 });

    /// <param name="frame">Blue for the player, coral for the opponent.</param>
    public static Sprite Portrait(Outfit outfit, SKColor frame, Mood mood = Mood.Friendly, AvatarScene? scene = null) =>
        Portraits[(outfit, frame, mood, scene ?? AvatarScene.Dawn)];

    /// <summary>Returns a boss, who wears a crown and leans out of the frame. Everyone else stays inside it.</summary>
    public static Sprite Boss(Outfit outfit, AvatarScene? scene = null) => Bosses[(outfit, scene ?? AvatarScene.Dawn)];

    /// <summary>An empty frame, for an avatar that moves.</summary>
    /// <param name="hasShadow">Set this to false if the frame lies on top of another one.</param>
    public static Sprite Empty(SKColor frame, AvatarScene? scene = null, bool hasShadow = true) => Frames[(frame, scene ?? AvatarScene.Dawn, hasShadow)];

    /// <summary>A person without a frame.</summary>
    public static Sprite Bust(Outfit outfit, Mood mood = Mood.Friendly) => Busts[(outfit, mood)];

    /// <summary>A piece for shops and wardrobes, shown on a plain head and large enough to recognise.</summary>
    public static Sprite Tile(string piece, Color? skin = null, Color? colour = null) => Tiles[(piece, skin ?? AvatarColours.Skin.Colors[1], colour)];

    /// <summary>A close-up of a piece on the face, which fills the whole picture.</summary>
    /// <param name="middle">The height on the face at which the picture is centred.</param>
    public static Sprite Detail(string piece, float middle, float scale) => new((canvas, area) =>
    {
        using var frame = Painters.Rounded(area, area.Width * .22f);
        canvas.Save();
        canvas.ClipPath(frame, antialias: true);
        canvas.Translate(area.MidX, area.MidY);
        canvas.Scale(area.Width / 2 * scale);
        canvas.Translate(0, -middle);
        PaintBust(canvas, AvatarPieces.TryOn(piece, AvatarColours.Skin.Colors[1], null));
        canvas.Restore();
    });

    /// <summary>Paints a person without a frame. In the canvas's units, half the width of a frame is 1.</summary>
    public static void PaintBust(SKCanvas canvas, Outfit outfit, Mood mood = Mood.Friendly)
    {
        var avatar = AvatarRig.Dress(outfit);
        avatar.Node.Find($"Motions/{Gestures.Smile}")!.Get<Blender>()!.Ratio = Gestures.SmileOf(mood);
        avatar.Pose();
        avatar.DrawList.Paint(canvas);
    }

    /// <summary>Paints the ring of a frame, with a light rim.</summary>
    internal static void PaintRing(SKCanvas canvas, SKRect area, SKColor frame)
    {
        using var ring = Painters.Pen(frame, area.Width * .055f);
        canvas.DrawOval(SKRect.Inflate(area, -area.Width * .02f, -area.Width * .02f), ring);
        ring.StrokeWidth = area.Width * .014f;
        ring.Color = SKColors.White.WithAlpha(140);
        canvas.DrawArc(SKRect.Inflate(area, -area.Width * .012f, -area.Width * .012f), startAngle: 200, sweepAngle: 140, useCenter: false, ring);
    }

    internal static void PaintBackground(SKCanvas canvas, SKRect area, AvatarScene scene, bool hasShadow = true)
    {
        using var disc = Painters.Rounded(area, area.Width / 2);
        if (hasShadow) Painters.Shadow(canvas, disc, drop: 8, softness: 9, strength: 130);
        canvas.Save();
        canvas.ClipPath(disc, antialias: true);
        scene.Paint(canvas, area);
        canvas.Restore();
    }

    /// <summary>Paints the crown of the bosses, who guard chests. It fills a square of 100 by 100.</summary>
    internal static void PaintCrown(SKCanvas canvas)
    {
        using var points = Shapes.Polygon(rounding: 4, new(16, 80), new(8, 32), new(30, 52), new(50, 18), new(70, 52), new(92, 32), new(84, 80));
        using var balls = Outlines.All(Outlines.Dot(8, 30, 7), Outlines.Dot(50, 16, 8), Outlines.Dot(92, 30, 7));
        using var outline = points.Op(balls, SKPathOp.Union);
        Shapes.Edge(canvas, outline, Palette.Sun, width: 9);
        Painters.Fill(canvas, outline, Painters.Vertical(new(0, 14, 0, 80), Palette.Sun.Toward(SKColors.White, .5f), Palette.Sun, Palette.Sun.Shaded(.2f)));
        using var band = Painters.Rounded(new(17, 66, 83, 76), 5);
        using var paint = Painters.Brush(Palette.Sun.Shaded(.45f));
        canvas.DrawPath(band, paint);
        Painters.Stone(canvas, new(50, 58), 9, Palette.Stones[1]);
    }

    private static void PaintPortrait(SKCanvas canvas, SKRect area, Outfit outfit, SKColor frame, Mood mood, AvatarScene scene)
    {
        PaintBackground(canvas, area, scene);
        using var disc = Painters.Rounded(area, area.Width / 2);
        canvas.Save();
        canvas.ClipPath(disc, antialias: true);
        MoveToFrame(canvas, area, Scale);
        PaintBust(canvas, outfit, mood);
        canvas.Restore();
        PaintRing(canvas, area, frame);
    }

    private static void PaintBoss(SKCanvas canvas, SKRect area, Outfit outfit, AvatarScene scene)
    {
        var middle = new SKPoint(area.MidX, area.MidY);
        var radius = area.Width / 2;
        using var disc = Painters.Rounded(area, radius);
        SlabArt.Paint(canvas, disc, ColorScheme.Opponent, depth: 12);
        var sky = SKRect.Inflate(area, -radius * .11f, -radius * .11f);
        using var inside = Painters.Rounded(sky, radius);
        canvas.Save();
        canvas.ClipPath(inside, antialias: true);
        scene.Paint(canvas, sky);
        canvas.Restore();

        // The frame clips the shoulders below, but not the head above.
        using var above = Painters.Rounded(new(area.Left - radius, area.Top - radius, area.Right + radius, area.MidY), 0);
        using var window = inside.Op(above, SKPathOp.Union);
        canvas.Save();
        canvas.ClipPath(window, antialias: true);
        canvas.Translate(middle.X, middle.Y - radius * .02f);
        canvas.RotateDegrees(-4);
        canvas.Scale(radius * 1.2f);
        PaintBust(canvas, outfit);
        // Put the crown, which is painted in a square of 100, on top of the head or hat, slightly tilted.
        canvas.Translate(.1f, Math.Min(-.74f, -AvatarPieces.HeightOf(outfit) + .04f));
        canvas.RotateDegrees(12);
        canvas.Scale(.0066f);
        canvas.Translate(-50, -50);
        PaintCrown(canvas);
        canvas.Restore();
    }

    // Moves the canvas's origin to the frame's centre, and scales the canvas so that half the frame's width is 1.
    private static void MoveToFrame(SKCanvas canvas, SKRect area, float scale)
    {
        canvas.Translate(area.MidX, area.MidY);
        canvas.Scale(area.Width / 2 * scale);
    }
}
