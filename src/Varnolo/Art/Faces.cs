using System.Collections.Concurrent;
using SkiaSharp;
using Stagix;
using Varnolo.Art.Avatars;
using Varnolo.Config;

namespace Varnolo.Art;

/// <summary>The mood of a face, from sad to delighted.</summary>
public enum Mood { Sad, Doubtful, Calm, Friendly, Delighted }

/// <summary>
/// Finds the face for a name. The game's own characters always look the same. Real players may share a character's name, so their face is generated from their
/// name until their own is known.
/// </summary>
public static class Faces
{
    private static readonly ConcurrentDictionary<(string Name, bool IsMasculine), Outfit> PlayerOutfits = new();

    /// <summary>Returns the picture of a character or, if no character has this name, of a player.</summary>
    public static Sprite Of(string name, SKColor frame, Mood mood = Mood.Friendly) => StaticAvatars.Portrait(OutfitOf(name), frame, mood);

    /// <summary>Returns the picture of a player, even if a character has the same name.</summary>
    public static Sprite OfPerson(string name, SKColor frame) => StaticAvatars.Portrait(OutfitOfPerson(name), frame);

    /// <summary>The function that returns the local player's current look, or null until it has been set.</summary>
    public static Func<Outfit>? FindPlayer { private get; set; }

    /// <summary>Stores the look of a player whose own face is now known.</summary>
    public static void SetOutfit(string name, Outfit outfit) => PlayerOutfits[KeyOf(name)] = outfit;

    /// <summary>Returns the outfit of a character or, if no character has this name, of a player.</summary>
    public static Outfit OutfitOf(string name)
    {
        if (name == Cast.You.Id && FindPlayer != null) return FindPlayer();
        // Cast.Find only knows characters who play.
        if (name == Cast.Host.Id) return Cast.Host.Outfit;
        return Cast.Find(name)?.Outfit ?? OutfitOfPerson(name);
    }

    /// <summary>Returns the outfit of a player, even if a character has the same name.</summary>
    public static Outfit OutfitOfPerson(string name) =>
        PlayerOutfits.GetOrAdd(KeyOf(name), static key => Avatars.GeneratedFaces.Invent(key.Name, key.IsMasculine));

    private static (string Name, bool IsMasculine) KeyOf(string name) => (name, IsMasculine: BotNames.Instance.SuitsBeard(name));
}
