using System.Collections.Concurrent;
using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace Stagix;

/// <summary>The typefaces: the shipped one, and the system's for scripts that it lacks.</summary>
internal static class Fonts
{
    private static readonly ConcurrentDictionary<(int Character, FontWeight Weight), SKTypeface> Fallbacks = new();
    private static readonly ConcurrentDictionary<SKTypeface, SKShaper> Shapers = new();
    private static readonly Lazy<SKFont> Heavy = new(static () => new(Load("OpenSans-ExtraBold.ttf")));
    private static readonly Lazy<SKFont> Text = new(static () => new(Load("OpenSans-SemiBold.ttf")));

    /// <summary>The shipped typeface where it knows the whole cluster, else one of the system's, else the shipped one's empty boxes.</summary>
    public static SKTypeface For(string cluster, FontWeight weight)
    {
        var usual = weight == FontWeight.Heavy ? Heavy.Value : Text.Value;
        if (usual.ContainsGlyphs(cluster)) return usual.Typeface;
        var character = char.ConvertToUtf32(cluster, 0);
        return Fallbacks.GetOrAdd((character, weight), static key =>
            SKFontManager.Default.MatchCharacter(null, key.Weight == FontWeight.Heavy ? SKFontStyle.Bold : SKFontStyle.Normal, null, key.Character) ?? (key.Weight == FontWeight.Heavy ? Heavy : Text).Value.Typeface);
    }

    public static SKShaper Shaper(SKTypeface typeface) => Shapers.GetOrAdd(typeface, static typeface => new(typeface));

    private static SKTypeface Load(string name)
    {
        var path = Path.Combine(AppContext.BaseDirectory, "Fonts", name);
        if (SKTypeface.FromFile(path) is { } typeface) return typeface;
        Log.Error($"[Fonts] The typeface {name} is missing; the system's serves instead");
        return SKTypeface.Default;
    }
}
