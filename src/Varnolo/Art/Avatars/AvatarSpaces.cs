using Varnolo.Avatars.Rig;

namespace Varnolo.Art.Avatars;

/// <summary>The spaces that pieces can occupy, from back to front.</summary>
public static class AvatarSpaces
{
    public const string Body = "Body", Clothes = "Clothes", Head = "Head", Mouth = "Mouth", Nose = "Nose", Eyes = "Eyes", FacialHair = "FacialHair", Glasses = "Glasses", Hair = "Hair", Hats = "Hats", Jewelry = "Jewelry", Crown = "Crown";

    /// <summary>All spaces, from back to front. There is no separate head piece: the body piece also draws the head. Only bosses have a crown.</summary>
    public static readonly RenderIndexSet Order = new(Body, Clothes, Head, Mouth, Nose, Eyes, FacialHair, Glasses, Hair, Hats, Jewelry, Crown);

    /// <summary>Returns the name of a space in saves and shops. Unlike the name in the rig, it can contain a blank.</summary>
    public static string TagOf(string space) => space == FacialHair ? "Facial Hair" : space;

    /// <summary>Every avatar needs a piece in each of these spaces.</summary>
    public static readonly string[] Needed = [Body, Eyes, Nose, Mouth, Clothes];
}
