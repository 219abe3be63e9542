using SkiaSharp;
using Stagix;
using Varnolo.Art.Avatars;

namespace Varnolo.Art;

/// <summary>Somebody with a name, for those who do not ask <see cref="Cast"/> yet.</summary>
public sealed record Character(string Id)
{
    public static readonly Character You = new("You"), Host = new("Host");

    public CombinedText Name => NameOf(Id);

    public static Character Find(string? id) => new(string.IsNullOrEmpty(id) ? Cast.Opponents[0].Id : id);

    public static CombinedText NameOf(string? id) => Cast.NameOf(id);
}

/// <summary>The older door to <see cref="Faces"/>.</summary>
public static class PortraitArt
{
    public static Sprite Portrait(Character character, SKColor frame, Mood mood = Mood.Friendly) => Faces.Of(character.Id, frame, mood);
}
