using Varnolo.Avatars.Rig;

namespace Varnolo.Art.Avatars;

/// <summary>The spaces that pieces take, from back to front.</summary>
public static class AvatarSpaces
{
    public const string Body = "Body", Clothes = "Clothes", Head = "Head", Mouth = "Mouth", Nose = "Nose", Eyes = "Eyes", FacialHair = "FacialHair", Glasses = "Glasses", Hair = "Hair", Hats = "Hats", Jewelry = "Jewelry", Crown = "Crown";

    /// <summary>Head is the body's own, and only bosses have a crown.</summary>
    public static readonly RenderIndexSet Order = new(Body, Clothes, Head, Mouth, Nose, Eyes, FacialHair, Glasses, Hair, Hats, Jewelry, Crown);

    /// <summary>What saves and shops call a space. There names have blanks; in the rig a blank would part two spaces.</summary>
    public static string TagOf(string space) => space == FacialHair ? "Facial Hair" : space;

    /// <summary>Without these nobody goes out.</summary>
    public static readonly string[] Needed = [Body, Eyes, Nose, Mouth, Clothes];
}
