using System.Collections.Concurrent;
using SkiaSharp;
using Stagix;
using Varnolo.Art.Avatars;
using Varnolo.Config;

namespace Varnolo.Art;

/// <summary>What a face says, from sad to delighted.</summary>
public enum Mood { Sad, Doubtful, Calm, Friendly, Delighted }

/// <summary>
/// The way from a name to a face. The game's own characters look as always; people, who may be called like one of them, get a
/// face that the name decides until they have shown theirs.
/// </summary>
public static class Faces
{
    private static readonly ConcurrentDictionary<(string Name, bool SuitsBeard), Outfit> Strangers = new();

    public static Sprite Of(string name, SKColor frame, Mood mood = Mood.Friendly) => StillArt.Portrait(OutfitOf(name), frame, mood);

    public static Sprite OfPerson(string name, SKColor frame) => StillArt.Portrait(OutfitOfPerson(name), frame);

    /// <summary>Says what the player looks like now, once there is one.</summary>
    public static Func<Outfit>? FindPlayer { private get; set; }

    /// <summary>Somebody has shown what he looks like.</summary>
    public static void Meet(string name, Outfit outfit) => Strangers[KeyOf(name)] = outfit;

    public static Outfit OutfitOf(string name) =>
        name == Cast.You.Id && FindPlayer != null ? FindPlayer() : name == Cast.Host.Id ? Cast.Host.Outfit : Cast.Find(name)?.Outfit ?? OutfitOfPerson(name);

    public static Outfit OutfitOfPerson(string name) =>
        Strangers.GetOrAdd(KeyOf(name), static key => Avatars.Strangers.Invent(key.Name, key.SuitsBeard));

    private static (string Name, bool SuitsBeard) KeyOf(string name) => (name, BotNames.Instance.SuitsBeard(name));
}
