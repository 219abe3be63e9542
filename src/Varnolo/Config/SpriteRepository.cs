using System.Diagnostics.CodeAnalysis;
using Stagix;

namespace Varnolo.Config;

/// <summary>The icons of prizes, products and offers, by name.</summary>
public sealed class SpriteRepository(IReadOnlyDictionary<string, Sprite> sprites) : Stageasset
{
    private const string AnyBooster = "boost_random";

    public IReadOnlyDictionary<string, Sprite> SpriteAssets => sprites;

    /// <summary>For icons that may be missing: only logs a warning then.</summary>
    public bool TryGetSprite(string key, [NotNullWhen(true)] out Sprite? sprite)
    {
        if (sprites.TryGetValue(key, out sprite)) return true;
        Log.Warning(DescribeMissing(key));
        return false;
    }

    /// <summary>For icons that the game must have: if one is missing, logs an error and returns null.</summary>
    public Sprite? TryGetSprite(string key)
    {
        if (sprites.TryGetValue(key, out var sprite)) return sprite;
        Log.Error(DescribeMissing(key));
        return null;
    }

    public Sprite? GetBoosterByName(string prizeName) => TryGetSprite(prizeName, out var sprite) ? sprite : TryGetSprite(AnyBooster);

    private static string DescribeMissing(string key) => $"[SpriteRepository] Could not find image with key ({key})";
}
