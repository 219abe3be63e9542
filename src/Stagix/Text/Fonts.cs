using HarfBuzzSharp;
using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace Stagix;

/// <summary>A typeface, with everything needed to shape text in it.</summary>
/// <param name="IsShipped">Whether the typeface comes with the game. Only its letters can be spaced out, because those of other scripts are often
/// joined.</param>
/// <param name="IsThin">Whether the typeface is lighter than the corresponding shipped one and must be emboldened.</param>
internal sealed record FontFace(SKTypeface Typeface, Font Shaper, float UnitsPerEm, bool IsShipped, bool IsThin);

/// <summary>The typefaces: the shipped one, and the system's for scripts that it lacks.</summary>
public static class Fonts
{
    private static readonly Dictionary<FontWeight, FontFace> Shipped = new()
    {
        [FontWeight.Text] = Load("OpenSans-SemiBold.ttf"),
        [FontWeight.Heavy] = Load("OpenSans-ExtraBold.ttf"),
    };

    // Most systems have other scripts only in regular and bold, and bold would be too heavy for body text.
    private static readonly Dictionary<FontWeight, SKFontStyle> SystemStyles = new()
    {
        [FontWeight.Text] = new(SKFontStyleWeight.Medium, SKFontStyleWidth.Normal, SKFontStyleSlant.Upright),
        [FontWeight.Heavy] = new(SKFontStyleWeight.ExtraBold, SKFontStyleWidth.Normal, SKFontStyleSlant.Upright),
    };

    private static readonly Dictionary<(FontWeight, string Language), List<FontFace>> SystemFaces = [];
    private static readonly HashSet<int> MissingCharacters = [];

    /// <summary>Whether this machine has glyphs for all characters of a text. Missing ones would be shown as replacement characters.</summary>
    /// <param name="language">As in <see cref="For"/>.</param>
    public static bool CanWrite(string text, string language) =>
        text.EnumerateRunes().Select(static rune => rune.ToString()).All(letter => Supports(For(letter, FontWeight.Heavy, language), letter));

    /// <summary>
    /// Returns the shipped typeface if it supports the whole cluster, otherwise one of the system's. If none does, returns the shipped one, which shows a
    /// replacement character.
    /// </summary>
    /// <param name="language">Determines how characters that Chinese, Japanese and Korean share are written.</param>
    internal static FontFace For(string cluster, FontWeight weight, string language)
    {
        var shipped = Shipped[weight];
        if (Supports(shipped, cluster)) return shipped;

        // Lock, because texts are also painted in advance on other threads.
        lock (SystemFaces) return Find(shipped, cluster, weight, language);
    }

    /// <summary>Looks for one of the system's typefaces that supports the cluster, and remembers it.</summary>
    private static FontFace Find(FontFace shipped, string cluster, FontWeight weight, string language)
    {
        if (!SystemFaces.TryGetValue((weight, language), out var faces))
        {
            faces = [];
            SystemFaces[(weight, language)] = faces;
        }
        foreach (var face in faces)
            if (Supports(face, cluster)) return face;

        var character = cluster.Base();
        if (MissingCharacters.Contains(character)) return shipped;
        if (SKFontManager.Default.MatchCharacter(null, SystemStyles[weight], [language], character) is { } typeface
            && Open(typeface, isShipped: false, weight) is { } match)
        {
            faces.Add(match);
            return match;
        }
        MissingCharacters.Add(character);
        return shipped;
    }

    // Ignore characters that need no glyph of their own, such as joiners and variation selectors.
    private static bool Supports(FontFace face, string cluster)
    {
        foreach (var rune in cluster.EnumerateRunes())
            if (!face.Shaper.TryGetNominalGlyph(rune.Value, out _) && !IsInvisible(rune.Value)) return false;
        return true;
    }

    private static bool IsInvisible(int character) => character
        is < ' '
        or >= 0x200B and <= 0x200F
        or >= 0x2028 and <= 0x202E
        or >= 0x2060 and <= 0x206F
        or >= 0xFE00 and <= 0xFE0F
        or 0xFEFF;

    private static FontFace Load(string name)
    {
        var path = Path.Combine(AppContext.BaseDirectory, "Fonts", name);
        if (File.Exists(path) && SKTypeface.FromFile(path) is { } typeface) return Open(typeface, isShipped: true)!;
        Log.Error($"[Fonts] Could not load the typeface {name}; using one of the system's");
        return Open(SKTypeface.Default, isShipped: true) ?? throw new InvalidOperationException("[Fonts] No typeface found");
    }

    /// <summary>Prepares a typeface for shaping. Returns null if its file can't be read.</summary>
    /// <param name="weight">The weight that the typeface is used for.</param>
    private static FontFace? Open(SKTypeface typeface, bool isShipped, FontWeight weight = FontWeight.Text)
    {
        using var stream = typeface.OpenStream(out var index);
        if (stream == null) return null;
        using var blob = stream.ToHarfBuzzBlob();
        using var face = new Face(blob, index);
        var shaper = new Font(face);
        shaper.SetFunctionsOpenType();
        var tooThin = weight == FontWeight.Heavy ? SKFontStyleWeight.SemiBold : SKFontStyleWeight.Normal;
        var isThin = !isShipped && typeface.FontWeight <= (int)tooThin;
        return new FontFace(typeface, shaper, face.UnitsPerEm, isShipped, isThin);
    }
}
