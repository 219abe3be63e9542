using System.Collections.Concurrent;
using SkiaSharp;
using Stagix;
using Varnolo.Art.Avatars;
using Varnolo.Config;

namespace Varnolo.Art;

/// <summary>What a face says, from sad to delighted.</summary>
public enum Mood { Sad, Doubtful, Calm, Friendly, Delighted }

/// <summary>The way from a name to a face. Who is known looks as always; anybody else gets a face that the name decides.</summary>
public static class Faces
{
    private static readonly ConcurrentDictionary<(string Name, bool SuitsBeard), Outfit> Strangers = new();

    public static Sprite Of(string name, SKColor frame, Mood mood = Mood.Friendly) => StillArt.Portrait(OutfitOf(name), frame, mood);

    /// <summary>Says what the player looks like now, once there is one.</summary>
    public static Func<Outfit>? FindPlayer { private get; set; }

    /// <summary>Somebody has shown what he looks like.</summary>
    public static void Meet(string name, Outfit outfit) => Strangers[KeyOf(name)] = outfit;

    public static Outfit OutfitOf(string name) =>
        name == Cast.You.Id && FindPlayer != null ? FindPlayer() : name == Cast.Host.Id ? Cast.Host.Outfit : Cast.Find(name)?.Outfit ?? Strangers.GetOrAdd(KeyOf(name), static key => Avatars.Strangers.Invent(key.Name, key.SuitsBeard));

    private static (string Name, bool SuitsBeard) KeyOf(string name) => (name, BotNames.Instance.SuitsBeard(name));
}
