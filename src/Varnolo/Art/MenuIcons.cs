/*
 * Defines the menu icons as shared sprites, nearly all of them from SVG path data on a grid of
 * about 100 by 100 units with y pointing down. IconArt.Icon takes a path for solid shapes, a path
 * for lines with their width, or both. Inner contours of solid shapes run against the direction of
 * the outline, which makes them holes. Only the crossed-out film has painting code of its own,
 * because it has to erase part of another icon.
 */
using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>Icons for menus, white like those of <see cref="IconArt"/>. Icons of closed pages are tinted lilac.</summary>
public static class MenuIcons
{
    /// <summary>
    /// Other path data is appended to these strings, so it has to begin with an absolute M.
    /// Otherwise it would continue the last contour instead of starting a new one.
    /// </summary>
    private const string Waves = "M14 40C34 20 66 20 86 40M31 57C42 46 58 46 69 57", ShieldShape = "M50 10L84 22V48C84 70 68 84 50 92C32 84 16 70 16 48V22Z";

    /// <summary>
    /// Each round hole consists of two half circles, from y 47 to 57 and back, because an SVG arc
    /// that ends where it starts draws nothing. The handle's ends at y 46 meet the holes.
    /// </summary>
    public static readonly Sprite Shop = IconArt.Icon("M22 36H78Q83 36 84 41L89 80Q90 89 81 89H19Q10 89 11 80L16 41Q17 36 22 36ZM34 47A5 5 0 1 0 34 57A5 5 0 1 0 34 47ZM66 47A5 5 0 1 0 66 57A5 5 0 1 0 66 47Z", "M34 46V30A16 16 0 0 1 66 30V46", width: 8);
    public static readonly Sprite Style = IconArt.Icon("M50 12C73 12 90 28 90 47C90 61 80 66 70 66H62C54 66 53 73 57 77C61 83 57 89 49 89C27 89 10 71 10 50C10 29 28 12 50 12ZM31 41A7 7 0 1 0 31 55A7 7 0 1 0 31 41ZM48 23A7 7 0 1 0 48 37A7 7 0 1 0 48 23ZM70 33A7 7 0 1 0 70 47A7 7 0 1 0 70 33Z");
    public static readonly Sprite Bolt = IconArt.Icon("M57 8L22 54Q19 59 25 59H43L37 88Q36 95 41 90L78 44Q82 39 76 39H57L64 12Q65 5 57 8Z");
    /// <summary>
    /// Three separate panels. The gaps of 5 units between them, at x 34 to 39 and 61 to 66, show
    /// the folds.
    /// </summary>
    public static readonly Sprite Map = IconArt.Icon("M10 25Q10 21 14 20L34 13V79L15 86Q10 88 10 83ZM39 13L61 21V87L39 79ZM66 21L85 14Q90 12 90 17V75Q90 79 86 80L66 87Z");
    /// <summary>
    /// The second sword mirrors the first one, with each x replaced by 100 - x, so change both
    /// together.
    /// </summary>
    public static readonly Sprite Duel = IconArt.Icon(lines: "M18 16L66 66M82 16L34 66M60 80L80 60M40 80L20 60M74 74L84 84M26 74L16 84", width: 11);
    /// <summary>
    /// The left side of the rear person is cut away, which leaves a gap that keeps the two white
    /// figures apart.
    /// </summary>
    public static readonly Sprite Friends = IconArt.Icon("M38 14A18 18 0 1 0 38 50A18 18 0 1 0 38 14ZM38 56C56 56 68 68 68 84Q68 88 64 88H12Q8 88 8 84C8 68 20 56 38 56ZM66 22A15 15 0 0 1 66 52Q61 52 58 49Q65 40 62 24ZM72 58C86 60 94 70 94 82Q94 88 88 88H77Q79 70 66 59Z");

    /// <summary>The icon for adverts that players can watch.</summary>
    public static readonly Sprite Film = IconArt.Icon("M18 22H82A9 9 0 0 1 91 31V69A9 9 0 0 1 82 78H18A9 9 0 0 1 9 69V31A9 9 0 0 1 18 22ZM40 35V65L67 50Z");

    /// <summary>The icon for removing adverts.</summary>
    public static readonly Sprite NoFilm = new(static (canvas, area) =>
    {
        // The layer limits the erasing below to the film. Without it, Clear would also remove what
        // is already on the canvas behind the icon.
        canvas.SaveLayer();
        Film.PaintOn(canvas, area);
        // The line rises from bottom left to top right. In an area of 100 by 100, it goes from
        // (12, 94) to (88, 6).
        var from = new SKPoint(area.Left + area.Width * .12f, area.Bottom - area.Height * .06f);
        var to = new SKPoint(area.Right - area.Width * .12f, area.Top + area.Height * .06f);
        using var line = new SKPaint { IsAntialias = true, StrokeCap = SKStrokeCap.Round, StrokeWidth = area.Width * .33f, BlendMode = SKBlendMode.Clear };
        canvas.DrawLine(from, to, line);
        line.StrokeWidth = area.Width * .12f;
        // The paint is used again, so the blend mode must be reset, or the second line would erase
        // too. Clear ignored the colour, which is black by default.
        line.BlendMode = SKBlendMode.SrcOver;
        line.Color = SKColors.White;
        canvas.DrawLine(from, to, line);
        // Puts the finished layer onto the canvas, with the gaps still transparent.
        canvas.Restore();
    }) { Bleed = 12 };

    public static readonly Sprite Sound = IconArt.Icon("M12 39H29L52 18V82L29 61H12Z", "M64 37Q74 50 64 63M75 25Q93 50 75 75", width: 9);
    public static readonly Sprite Music = IconArt.Icon("M29 66A13 11 0 1 0 29 88A13 11 0 1 0 29 66ZM69 57A13 11 0 1 0 69 79A13 11 0 1 0 69 57Z", "M38 77V27L78 17V68", width: 9);
    public static readonly Sprite Vibration = IconArt.Icon(lines: "M36 20H64V80H36ZM20 34L12 42L20 50L12 58L20 66M80 34L88 42L80 50L88 58L80 66", width: 8);
    public static readonly Sprite FullScreen = IconArt.Icon(lines: "M16 38V16H38M62 16H84V38M84 62V84H62M38 84H16V62", width: 10);
    public static readonly Sprite Globe = IconArt.Icon(lines: "M50 14A36 36 0 1 0 50 86A36 36 0 1 0 50 14M50 14C30 30 30 70 50 86C70 70 70 30 50 14M16 38H84M16 62H84", width: 8);
    public static readonly Sprite Pencil = IconArt.Icon("M63 17L83 37L38 82L14 86L18 62ZM70 10Q74 6 78 10L90 22Q94 26 90 30L87 33L67 13Z");
    public static readonly Sprite Mail = IconArt.Icon(lines: "M14 26H86V76H14ZM16 30L50 56L84 30", width: 9);
    public static readonly Sprite Paper = IconArt.Icon(lines: "M24 12H76V88H24ZM40 34H60M40 50H60M40 66H52", width: 9);
    /// <summary>
    /// The tick is a hole in the shield, so the background shows through it.
    /// </summary>
    public static readonly Sprite Shield = IconArt.Icon(ShieldShape + "M44 68L72 40L65 33L44 54L35 45L28 52Z");

    /// <summary>The icon for warnings, for example that saving failed.</summary>
    public static readonly Sprite Alarm = IconArt.Icon(ShieldShape + "M43 33V53A7 7 0 0 0 57 53V33A7 7 0 0 0 43 33ZM42 71A8 8 0 0 0 58 71A8 8 0 0 0 42 71Z");

    // For links to the game's social media pages.
    public static readonly Sprite Camera = IconArt.Icon("M69 26A5 5 0 1 0 69 36A5 5 0 1 0 69 26Z", "M30 16H70A14 14 0 0 1 84 30V70A14 14 0 0 1 70 84H30A14 14 0 0 1 16 70V30A14 14 0 0 1 30 16ZM50 35A15 15 0 1 0 50 65A15 15 0 1 0 50 35", width: 9);
    public static readonly Sprite LetterF = IconArt.Icon("M57 90V56H70L72 42H57V34Q57 27 65 27H73V13Q67 12 60 12Q42 12 42 31V42H29V56H42V90Z");

    public static readonly Sprite Online = IconArt.Icon("M50 68A9 9 0 1 0 50 86A9 9 0 1 0 50 68Z", Waves, width: 12);
    /// <summary>
    /// The same dot and waves as in Online, with a diagonal stroke added to the lines.
    /// </summary>
    public static readonly Sprite Offline = IconArt.Icon("M50 68A9 9 0 1 0 50 86A9 9 0 1 0 50 68Z", Waves + "M20 14L80 86", width: 12);

    /// <summary>The icon for anything that's still secret.</summary>
    public static readonly Sprite Mystery = IconArt.Icon("M50 72A8 8 0 1 0 50 88A8 8 0 1 0 50 72Z", "M31 34A19 19 0 1 1 59 50Q50 54 50 61", width: 15);

    public static readonly Sprite Clock = IconArt.Icon(lines: "M16 50A34 34 0 1 1 84 50A34 34 0 1 1 16 50M50 31V52L63 60", width: 12);
    /// <summary>
    /// One stroke that starts, crosses and ends at (50, 50). It arrives in the direction in which
    /// it left, so no corner shows where the ends meet. Keep the control points (40, 34) and (60,
    /// 66) opposite each other.
    /// </summary>
    public static readonly Sprite Endless = IconArt.Icon(lines: "M50 50C40 34 14 30 14 50C14 70 40 66 50 50C60 34 86 30 86 50C86 70 60 66 50 50", width: 13);

    // For chapters of the map with special rules: no extra moves, a low target score, or very strong opponents.
    public static readonly Sprite OneStep = IconArt.Icon(lines: "M14 50H60M38 26L62 50L38 74M84 24V76", width: 14);
    public static readonly Sprite Finish = IconArt.Icon("M26 14H84L71 33L84 52H26Z", "M24 14V88", width: 11);
    /// <summary>
    /// The band is a contour of its own, 6 units below the crown.
    /// </summary>
    public static readonly Sprite Crown = IconArt.Icon("M12 30L33 46L50 17L67 46L88 30L80 70H20ZM21 76H79V86H21Z");
}
