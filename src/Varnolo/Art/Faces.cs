using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>The face of somebody of whom only the name is known: the same name always looks the same, on every machine.</summary>
public static class Faces
{
    public static Sprite Of(string name, SKColor frame, Mood mood = Mood.Friendly) => PortraitArt.Portrait(Invent(name), frame, mood);

    /// <summary>Hair, skin, clothes and what is small in the face each come from somebody else.</summary>
    private static Character Invent(string name)
    {
        var seed = 2166136261u; // FNV-1a, since the hash of a string differs from start to start
        foreach (var letter in name) seed = (seed ^ letter) * 16777619;
        Character Next()
        {
            seed ^= seed << 13;
            seed ^= seed >> 17;
            seed ^= seed << 5;
            return Character.Opponents[seed % (uint)Character.Opponents.Length];
        }

        var hair = Next();
        return new("", hair.Style, hair.Hair, Next().Skin, Next().Clothes, Next().Feature);
    }
}
