using Varnolo.Avatars.Rig;

namespace Varnolo.Art.Avatars;

/// <summary>The spaces that pieces take, from back to front.</summary>
public static class AvatarSpaces
{
    public const string Body = "Body", Clothes = "Clothes", Head = "Head", Mouth = "Mouth", Nose = "Nose", Eyes = "Eyes", FacialHair = "Facial Hair", Glasses = "Glasses", Hair = "Hair", Hats = "Hats", Jewelry = "Jewelry";

    /// <summary>Head is the body's own; no piece takes it.</summary>
    public static readonly RenderIndexSet Order = new(Body, Clothes, Head, Mouth, Nose, Eyes, FacialHair, Glasses, Hair, Hats, Jewelry);

    /// <summary>Without these nobody goes out.</summary>
    public static readonly string[] Needed = [Body, Eyes, Nose, Mouth, Clothes];
}
