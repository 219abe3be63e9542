using System.Diagnostics.CodeAnalysis;
using Stagix;

namespace Varnolo.Config;

/// <summary>The icons of what is won, sold and offered, by their names.</summary>
public sealed class SpriteRepository(IReadOnlyDictionary<string, Sprite> sprites) : Stageasset
{
    private const string AnyBooster = "boost_random";

    public IReadOnlyDictionary<string, Sprite> SpriteAssets => sprites;

    /// <summary>For whoever can do without the icon: a missing one is only a warning.</summary>
    public bool TryGetSprite(string key, [NotNullWhen(true)] out Sprite? sprite)
    {
        if (sprites.TryGetValue(key, out sprite)) return true;
        Log.Warning(Miss(key));
        return false;
    }

    /// <summary>For whoever counts on the icon.</summary>
    public Sprite? TryGetSprite(string key)
    {
        if (sprites.TryGetValue(key, out var sprite)) return sprite;
        Log.Error(Miss(key));
        return null;
    }

    public Sprite? GetBoosterByName(string prizeName) => TryGetSprite(prizeName, out var sprite) ? sprite : TryGetSprite(AnyBooster);

    private static string Miss(string key) => $"[SpriteRepository] Could not find image with key ({key})";
}
