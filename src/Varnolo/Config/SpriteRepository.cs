using System.Diagnostics.CodeAnalysis;
using Stagix;

namespace Varnolo.Config;

/// <summary>The icons of prizes, products and offers, by name.</summary>
public sealed class SpriteRepository(IReadOnlyDictionary<string, Sprite> sprites) : Stageasset
{
    private const string AnyBooster = "boost_random";

    public IReadOnlyDictionary<string, Sprite> SpriteAssets => sprites;

    /// <summary>Finds an icon that may be missing.</summary>
    public bool TryGetSprite(string key, [NotNullWhen(true)] out Sprite? sprite)
    {
        sprite = Find(key, logMissing: Log.Warning);
        return sprite != null;
    }

    /// <summary>Returns an icon that the game must have. If it's missing, logs an error and returns null.</summary>
    public Sprite? TryGetSprite(string key) => Find(key, logMissing: Log.Error);

    /// <summary>Returns the icon of a boost. If it's missing, returns that of a random boost.</summary>
    public Sprite? GetBoosterByName(string prizeName) => Find(prizeName, logMissing: Log.Warning) ?? Find(AnyBooster, logMissing: Log.Error);

    private Sprite? Find(string key, Action<string> logMissing)
    {
        if (sprites.TryGetValue(key, out var sprite)) return sprite;
        logMissing($"[SpriteRepository] Could not find image with key ({key})");
        return null;
    }
}
