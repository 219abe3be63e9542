using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

public enum HairStyle { Short, Bob, Bun, Curls, Spikes, Cap, Beard, Braids, Long, Ponytail, Afro, Scarf, Hat, Mohawk, Beanie, Bald }

/// <summary>Something small in the face that tells two people of one hairstyle apart.</summary>
public enum Feature { None, Glasses, Moustache, Earrings, Freckles, EyePatch }

/// <summary>What a face says.</summary>
public enum Mood { Friendly, Sad, Doubtful, Calm, Delighted }

/// <summary>Somebody to play with: known by the outline of the head, even when small.</summary>
public sealed record Character(string Id, HairStyle Style, SKColor Hair, SKColor Skin, SKColor Clothes, Feature Feature = Feature.None)
{
    private static readonly SKColor Pale = new(0xF6, 0xD0, 0xB1), Tan = new(0xD9, 0x9C, 0x6C), Brown = new(0x9A, 0x62, 0x40), Dark = new(0x6B, 0x43, 0x30);
    private static readonly SKColor Black = new(0x24, 0x1B, 0x2A), Chestnut = new(0x7A, 0x35, 0x1F), Ginger = new(0xD8, 0x6A, 0x2B), Blond = new(0xF0, 0xC2, 0x62), Silver = new(0xE4, 0xE2, 0xF0), Umber = new(0x4A, 0x2C, 0x20);
    private static readonly SKColor Orange = new(0xFF, 0x8F, 0x3F), Navy = new(0x3A, 0x6E, 0xA8), Plum = new(0x5B, 0x4A, 0x9C), Teal = new(0x2F, 0xA8, 0x9C), Rose = new(0xE8, 0x6B, 0x9A), Moss = new(0x6E, 0x9B, 0x4B), Brick = new(0xD8, 0x47, 0x3F), Cream = new(0xF3, 0xE3, 0xC6);

    public static readonly Character You = new("You", HairStyle.Short, new(0x1F, 0x1B, 0x33), Pale, Palette.Go);

    /// <summary>Who speaks for the game itself.</summary>
    public static readonly Character Host = new("Host", HairStyle.Bun, Ginger, Pale, Teal, Feature.Freckles);

    /// <summary>Who waits at every tenth level.</summary>
    public static readonly Character[] Bosses =
    [
        new("Mira", HairStyle.Bob, Chestnut, Tan, Orange),
        new("Otis", HairStyle.Beard, new(0x3A, 0x24, 0x1B), Brown, Palette.Player),
        new("Suri", HairStyle.Bun, new(0x2A, 0x1A, 0x2E), Brown, Palette.Opponent, Feature.Glasses),
        new("Nilo", HairStyle.Curls, new(0x24, 0x18, 0x20), Dark, Palette.Sun),
        new("Enna", HairStyle.Braids, new(0xE8, 0xA4, 0x3C), Pale, Palette.Lilac),
        new("Bram", HairStyle.Cap, Brick, Pale, Navy),
        new("Tove", HairStyle.Spikes, new(0xF2, 0xF0, 0xFA), Tan, Plum, Feature.Glasses),
        new("Juno", HairStyle.Afro, Ginger, Brown, Teal, Feature.Earrings),
        new("Kofi", HairStyle.Bald, Black, Dark, Orange, Feature.Moustache),
        new("Lotte", HairStyle.Hat, Blond, Pale, Brick, Feature.Freckles),
        new("Ravi", HairStyle.Mohawk, Palette.Lilac, Tan, Black, Feature.EyePatch),
        new("Yara", HairStyle.Long, Silver, Dark, Rose, Feature.Earrings),
        new("Ivo", HairStyle.Beard, Silver, Pale, Moss, Feature.Glasses),
        new("Zola", HairStyle.Scarf, Palette.Sun, Dark, Palette.Opponent, Feature.Earrings),
        new("Piet", HairStyle.Beanie, Teal, Pale, Cream, Feature.Moustache),
        new("Amara", HairStyle.Braids, Black, Dark, Palette.Go, Feature.EyePatch),
        new("Finn", HairStyle.Mohawk, Ginger, Pale, Navy, Feature.Freckles),
        new("Sana", HairStyle.Scarf, Plum, Tan, Cream, Feature.Glasses),
        new("Gus", HairStyle.Hat, Umber, Brown, Palette.Sun, Feature.Moustache),
        new("Hedda", HairStyle.Long, Brick, Pale, Black, Feature.EyePatch),
    ];

    /// <summary>Who waits at the levels between.</summary>
    public static readonly Character[] Opponents =
    [
        new("Ada", HairStyle.Ponytail, Chestnut, Pale, Teal), new("Ben", HairStyle.Short, Ginger, Pale, Navy, Feature.Freckles),
        new("Cleo", HairStyle.Afro, Black, Dark, Rose), new("Dov", HairStyle.Curls, Umber, Tan, Moss, Feature.Glasses),
        new("Elif", HairStyle.Scarf, Rose, Tan, Plum), new("Faro", HairStyle.Beanie, Brick, Brown, Cream),
        new("Gita", HairStyle.Long, Black, Brown, Orange, Feature.Earrings), new("Hugo", HairStyle.Bald, Black, Pale, Teal, Feature.Glasses),
        new("Ines", HairStyle.Bun, Chestnut, Tan, Palette.Sun, Feature.Freckles), new("Jonah", HairStyle.Beard, Ginger, Pale, Plum),
        new("Kaja", HairStyle.Bob, Blond, Pale, Brick), new("Luca", HairStyle.Spikes, Umber, Tan, Palette.Go),
        new("Maeve", HairStyle.Curls, Ginger, Pale, Teal, Feature.Freckles), new("Noor", HairStyle.Scarf, Teal, Brown, Cream),
        new("Olek", HairStyle.Hat, Chestnut, Pale, Moss), new("Pia", HairStyle.Braids, Chestnut, Pale, Rose, Feature.Glasses),
        new("Quinn", HairStyle.Mohawk, Teal, Tan, Orange), new("Rosa", HairStyle.Ponytail, Black, Brown, Brick, Feature.Earrings),
        new("Sven", HairStyle.Long, Blond, Pale, Navy, Feature.Moustache), new("Tala", HairStyle.Bob, Black, Tan, Palette.Lilac, Feature.Earrings),
        new("Uma", HairStyle.Bun, Silver, Brown, Plum, Feature.Glasses), new("Vito", HairStyle.Short, Silver, Tan, Brick, Feature.Moustache),
        new("Wren", HairStyle.Cap, Moss, Dark, Palette.Sun), new("Yuki", HairStyle.Beanie, Palette.Lilac, Pale, Black, Feature.Glasses),
    ];

    public static readonly Character[] All = [You, .. Bosses, .. Opponents];

    public CombinedText Name => CombinedText.FromTable($"character.{Id.ToLowerInvariant()}");

    /// <summary>Whom the tables call so; anybody else looks like the first opponent.</summary>
    public static Character Find(string? id) => Array.Find(All, character => character.Id == id) ?? Opponents[0];

    /// <summary>Players and bots keep the name that they have.</summary>
    public static CombinedText NameOf(string? id) =>
        string.IsNullOrEmpty(id) ? Phrases.CharacterSomebody : Array.Find(All, character => character.Id == id)?.Name ?? CombinedText.Untranslated(id);
}

/// <summary>Friendly busts in round frames, built from few shapes.</summary>
public static class PortraitArt
{
    private static readonly SpriteSet<(Character Character, SKColor Frame, Mood Mood)> Portraits = new(static look =>
        new((canvas, area) => Paint(canvas, area, look.Character, look.Frame, look.Mood)) { Bleed = 24 });

    /// <param name="frame">Blue for the player, coral for the opponent.</param>
    public static Sprite Portrait(Character character, SKColor frame, Mood mood = Mood.Friendly) => Portraits[(character, frame, mood)];

    private static void Paint(SKCanvas canvas, SKRect area, Character character, SKColor frame, Mood mood)
    {
        using var builder = new SKPathBuilder();
        builder.AddOval(area);
        using var disc = builder.Detach();
        Painters.Shadow(canvas, disc, 8, 9, 130);
        Painters.Fill(canvas, disc, Painters.Vertical(area, new SKColor(0xDC, 0xF1, 0xFF), new SKColor(0x9C, 0xCF, 0xF2)));

        // All measures are shares of the frame, with the face in the middle.
        canvas.Save();
        canvas.ClipPath(disc, antialias: true);
        canvas.Translate(area.MidX, area.MidY);
        canvas.Scale(area.Width / 2);
        canvas.SaveLayer();
        using (var paint = new SKPaint { IsAntialias = true }) PaintBust(canvas, paint, character, mood);
        PaintLight(canvas);
        canvas.Restore();
        canvas.Restore();

        using var ring = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = area.Width * .055f, Color = frame };
        canvas.DrawOval(SKRect.Inflate(area, -area.Width * .02f, -area.Width * .02f), ring);
        ring.StrokeWidth = area.Width * .014f;
        ring.Color = SKColors.White.WithAlpha(140);
        canvas.DrawArc(SKRect.Inflate(area, -area.Width * .012f, -area.Width * .012f), 200, 140, false, ring);
    }

    /// <summary>One light from above over all that is painted so far, so that flat shapes become a body.</summary>
    internal static void PaintLight(SKCanvas canvas)
    {
        using var light = SKShader.CreateRadialGradient(new(-.15f, -.55f), 1.6f, [SKColors.White.WithAlpha(60), SKColors.White.WithAlpha(0), Palette.Violet.WithAlpha(0), Palette.Violet.WithAlpha(60)], [0, .4f, .5f, 1], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = light, BlendMode = SKBlendMode.SrcATop };
        canvas.DrawRect(-1, -1, 2, 2, paint);
    }

    internal static void PaintBust(SKCanvas canvas, SKPaint paint, Character character, Mood mood = Mood.Friendly)
    {
        var shade = character.Skin.Toward(new(0x8A, 0x3A, 0x3A), .25f);
        PaintHairBehind(canvas, paint, character);

        paint.Color = character.Clothes;
        canvas.DrawRoundRect(-.66f, .56f, 1.32f, 1, .42f, .42f, paint);
        paint.Color = character.Clothes.Toward(Palette.Night, .18f);
        canvas.DrawOval(0, .56f, .27f, .15f, paint);
        paint.Color = shade;
        canvas.DrawRoundRect(-.16f, .2f, .32f, .46f, .14f, .14f, paint);

        paint.Color = character.Skin;
        canvas.DrawCircle(-.43f, .02f, .09f, paint);
        canvas.DrawCircle(.43f, .02f, .09f, paint);
        canvas.DrawRoundRect(-.42f, -.46f, .84f, .9f, .4f, .42f, paint);

        PaintFace(canvas, paint, character, shade, mood);
        PaintHair(canvas, paint, character);
    }

    private static void PaintFace(SKCanvas canvas, SKPaint paint, Character character, SKColor shade, Mood mood)
    {
        paint.Color = new SKColor(0xF2, 0x6D, 0x6D, 70);
        canvas.DrawCircle(-.27f, .16f, .09f, paint);
        canvas.DrawCircle(.27f, .16f, .09f, paint);
        paint.Color = new(0x2B, 0x1E, 0x3A);
        canvas.DrawOval(-.17f, .01f, .05f, .065f, paint);
        canvas.DrawOval(.17f, .01f, .05f, .065f, paint);
        paint.Color = SKColors.White;
        canvas.DrawCircle(-.153f, -.015f, .018f, paint);
        canvas.DrawCircle(.187f, -.015f, .018f, paint);

        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeCap = SKStrokeCap.Round;
        paint.StrokeWidth = .035f;
        paint.Color = shade;
        canvas.DrawArc(new(-.05f, .03f, .05f, .13f), 20, 140, false, paint);
        paint.Color = character.Skin.Toward(new(0x3E, 0x06, 0x1E), .78f);
        paint.StrokeWidth = .05f;
        PaintMood(canvas, paint, mood);
        paint.Style = SKPaintStyle.Fill;
        PaintFeature(canvas, paint, character);
    }

    /// <summary>The mouth, and brows where they say more.</summary>
    private static void PaintMood(SKCanvas canvas, SKPaint paint, Mood mood)
    {
        switch (mood)
        {
            case Mood.Sad:
                canvas.DrawArc(new(-.13f, .2f, .13f, .38f), 205, 130, false, paint);
                break;
            case Mood.Doubtful:
                canvas.DrawLine(-.1f, .25f, .1f, .21f, paint);
                break;
            case Mood.Calm:
                canvas.DrawArc(new(-.11f, .12f, .11f, .25f), 35, 110, false, paint);
                break;
            case Mood.Delighted:
                paint.Style = SKPaintStyle.Fill;
                canvas.DrawArc(new(-.17f, .03f, .17f, .37f), 0, 180, true, paint);
                paint.Color = SKColors.White;
                canvas.DrawRoundRect(-.12f, .2f, .24f, .045f, .02f, .02f, paint);
                break;
            default:
                canvas.DrawArc(new(-.15f, .06f, .15f, .28f), 25, 130, false, paint);
                break;
        }
        if (mood is not (Mood.Sad or Mood.Doubtful)) return;
        paint.StrokeWidth = .035f;
        canvas.DrawLine(-.25f, -.11f, -.11f, -.16f, paint);
        if (mood == Mood.Sad) canvas.DrawLine(.25f, -.11f, .11f, -.16f, paint);
        else canvas.DrawLine(.25f, -.14f, .11f, -.13f, paint);
    }

    private static void PaintFeature(SKCanvas canvas, SKPaint paint, Character character)
    {
        switch (character.Feature)
        {
            case Feature.Glasses:
                paint.Style = SKPaintStyle.Stroke;
                paint.Color = new(0x3A, 0x2C, 0x5A);
                paint.StrokeWidth = .035f;
                canvas.DrawCircle(-.17f, .01f, .125f, paint);
                canvas.DrawCircle(.17f, .01f, .125f, paint);
                canvas.DrawLine(-.045f, .0f, .045f, .0f, paint);
                paint.Style = SKPaintStyle.Fill;
                break;
            case Feature.Moustache:
                paint.Color = (character.Style is HairStyle.Hat or HairStyle.Beanie ? new SKColor(0x5A, 0x38, 0x28) : character.Hair).Toward(Palette.Night, .1f);
                canvas.DrawOval(-.1f, .16f, .13f, .05f, paint);
                canvas.DrawOval(.1f, .16f, .13f, .05f, paint);
                break;
            case Feature.Earrings:
                paint.Color = Palette.Sun;
                canvas.DrawCircle(-.45f, .15f, .055f, paint);
                canvas.DrawCircle(.45f, .15f, .055f, paint);
                break;
            case Feature.Freckles:
                paint.Color = new(0xB0, 0x5A, 0x3A, 150);
                foreach (var (x, y) in new[] { (.2f, .12f), (.28f, .1f), (.25f, .18f) })
                    foreach (var side in new[] { -1, 1 }) canvas.DrawCircle(side * x, y, .018f, paint);
                break;
            case Feature.EyePatch:
                paint.Color = new(0x2B, 0x1E, 0x3A);
                canvas.DrawOval(.17f, .01f, .13f, .12f, paint);
                paint.Style = SKPaintStyle.Stroke;
                paint.StrokeWidth = .035f;
                canvas.DrawLine(-.42f, -.16f, .42f, -.02f, paint);
                paint.Style = SKPaintStyle.Fill;
                break;
        }
    }

    private static void PaintHairBehind(SKCanvas canvas, SKPaint paint, Character character)
    {
        paint.Color = character.Hair.Toward(Palette.Night, .2f);
        switch (character.Style)
        {
            case HairStyle.Bob:
                canvas.DrawRoundRect(-.56f, -.62f, 1.12f, 1.16f, .46f, .46f, paint);
                break;
            case HairStyle.Bun:
                canvas.DrawCircle(0, -.66f, .21f, paint);
                break;
            case HairStyle.Braids:
                foreach (var side in new[] { -1, 1 })
                    for (var i = 0; i < 5; i++) canvas.DrawCircle(side * (.5f + .02f * i), .08f + .15f * i, .12f - .008f * i, paint);
                break;
            case HairStyle.Long:
                canvas.DrawRoundRect(-.56f, -.62f, 1.12f, 1.5f, .46f, .46f, paint);
                break;
            case HairStyle.Ponytail:
                canvas.DrawOval(.56f, -.2f, .2f, .17f, paint);
                canvas.DrawOval(.64f, .08f, .13f, .34f, paint);
                break;
            case HairStyle.Afro:
                canvas.DrawCircle(0, -.2f, .68f, paint);
                break;
            case HairStyle.Scarf:
                canvas.DrawRoundRect(-.58f, -.64f, 1.16f, 1.34f, .5f, .5f, paint);
                break;
        }
    }

    private static void PaintHair(SKCanvas canvas, SKPaint paint, Character character)
    {
        paint.Color = character.Hair;
        switch (character.Style)
        {
            case HairStyle.Bald:
                return;
            case HairStyle.Scarf:
                PaintScarf(canvas, paint);
                return;
            case HairStyle.Hat:
                canvas.DrawRoundRect(-.42f, -.82f, .84f, .6f, .3f, .26f, paint);
                canvas.DrawOval(0, -.27f, .74f, .12f, paint);
                paint.Color = character.Hair.Toward(Palette.Night, .3f);
                canvas.DrawRect(-.42f, -.42f, .84f, .1f, paint);
                return;
            case HairStyle.Beanie:
                canvas.DrawArc(new(-.5f, -.72f, .5f, .32f), 180, 180, true, paint);
                paint.Color = character.Hair.Toward(SKColors.White, .35f);
                canvas.DrawRoundRect(-.52f, -.32f, 1.04f, .17f, .08f, .08f, paint);
                canvas.DrawCircle(0, -.74f, .13f, paint);
                return;
            case HairStyle.Mohawk:
                for (var i = -1; i <= 1; i++) DrawSpike(canvas, paint, i * .3f);
                canvas.DrawOval(0, -.42f, .2f, .16f, paint);
                return;
            case HairStyle.Afro:
            case HairStyle.Curls:
                for (var i = 0; i < 11; i++)
                {
                    var (sin, cos) = MathF.SinCos(MathF.PI * (1.02f + .96f * i / 10));
                    canvas.DrawCircle(cos * .46f, -.12f + sin * .42f, .19f, paint);
                }
                return;
            case HairStyle.Spikes:
                for (var i = -3; i <= 3; i++) DrawSpike(canvas, paint, i * .42f);
                break;
            case HairStyle.Cap:
                canvas.DrawArc(new(-.5f, -.72f, .5f, .36f), 180, 180, true, paint);
                paint.Color = character.Hair.Toward(Palette.Night, .25f);
                canvas.DrawRoundRect(-.56f, -.24f, 1.12f, .12f, .06f, .06f, paint);
                return;
            case HairStyle.Beard:
                paint.Color = character.Hair;
                using (var builder = new SKPathBuilder())
                {
                    builder.MoveTo(-.42f, .06f);
                    builder.CubicTo(-.46f, .62f, .46f, .62f, .42f, .06f);
                    builder.CubicTo(.3f, .16f, .2f, .04f, 0, .07f);
                    builder.CubicTo(-.2f, .04f, -.3f, .16f, -.42f, .06f);
                    builder.Close();
                    using var beard = builder.Detach();
                    canvas.DrawPath(beard, paint);
                }
                paint.Color = new(0xF2, 0xB4, 0xA6);
                canvas.DrawRoundRect(-.1f, .17f, .2f, .06f, .03f, .03f, paint);
                paint.Color = character.Hair;
                break;
        }
        PaintFringe(canvas, paint);
    }

    /// <summary>It leaves the face free and lies round it.</summary>
    private static void PaintScarf(SKCanvas canvas, SKPaint paint)
    {
        using var builder = new SKPathBuilder { FillType = SKPathFillType.EvenOdd };
        builder.AddOval(new(-.54f, -.62f, .54f, .6f));
        builder.AddOval(new(-.36f, -.34f, .36f, .42f));
        using var scarf = builder.Detach();
        canvas.DrawPath(scarf, paint);
    }

    /// <summary>Hair over the crown, parted at one side.</summary>
    private static void PaintFringe(SKCanvas canvas, SKPaint paint)
    {
        using var builder = new SKPathBuilder();
        builder.MoveTo(-.46f, .02f);
        builder.CubicTo(-.6f, -.8f, .6f, -.8f, .46f, .02f);
        builder.CubicTo(.39f, .0f, .4f, -.2f, .3f, -.26f);
        builder.CubicTo(.06f, -.14f, -.2f, -.18f, -.32f, -.28f);
        builder.CubicTo(-.4f, -.2f, -.39f, .0f, -.46f, .02f);
        builder.Close();
        using var hair = builder.Detach();
        canvas.DrawPath(hair, paint);
    }

    /// <param name="angle">From straight up, to the right.</param>
    private static void DrawSpike(SKCanvas canvas, SKPaint paint, float angle)
    {
        using var builder = new SKPathBuilder();
        builder.MoveTo(At(angle - .36f, .38f));
        builder.QuadTo(At(angle - .06f, .56f), At(angle + .12f, .74f));
        builder.QuadTo(At(angle + .3f, .56f), At(angle + .36f, .38f));
        builder.Close();
        using var spike = builder.Detach();
        canvas.DrawPath(spike, paint);

        static SKPoint At(float angle, float distance) => new(MathF.Sin(angle) * distance, -.1f - MathF.Cos(angle) * distance);
    }
}
