using SkiaSharp;
using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>The background and the icons of the wardrobe.</summary>
static class AvatarGround
{
    private static readonly SpriteSet<AvatarScene> Grounds = new(static scene => new((canvas, area) =>
    {
        scene.Paint(canvas, area);
        using var light = Painters.Round(new(area.MidX, area.MidY), area.Height * .7f, SKColors.White.WithAlpha(150), SKColors.White.WithAlpha(0));
        using var paint = new SKPaint { Shader = light };
        canvas.DrawRect(area, paint);
    }));

    private static readonly Dictionary<string, string> Signs = new()
    {
        [AvatarSpaces.Hair] = "hair_bob", [AvatarSpaces.Hats] = "hat_felt", [AvatarSpaces.Clothes] = "clothes_hoodie", [AvatarSpaces.Glasses] = "glasses_round",
        [AvatarSpaces.Jewelry] = "jewelry_pearls",
        [AvatarSpaces.FacialHair] = "beard_moustache", [AvatarSpaces.Eyes] = "eyes_lashes", [AvatarSpaces.Nose] = "nose_button",
        [AvatarSpaces.Mouth] = "mouth_smile", [AvatarSpaces.Body] = "body_round",
    };

    public static Sprite Of(AvatarScene scene) => Grounds[scene];

    /// <summary>Returns an icon for a part of the avatar, such as its clothes.</summary>
    public static Sprite SignOf(string space) => space switch
    {
        AvatarSpaces.Clothes => StaticAvatars.Detail(Signs[space], 1.05f, 1.4f),
        AvatarSpaces.Glasses => StaticAvatars.Detail(Signs[space], .02f, 2.4f),
        AvatarSpaces.Jewelry => StaticAvatars.Detail(Signs[space], .74f, 2.4f),
        AvatarSpaces.FacialHair => StaticAvatars.Detail(Signs[space], .18f, 3.2f),
        AvatarSpaces.Eyes => StaticAvatars.Detail(Signs[space], .01f, 3.6f),
        AvatarSpaces.Nose => StaticAvatars.Detail(Signs[space], .09f, 6.5f),
        AvatarSpaces.Mouth => StaticAvatars.Detail(Signs[space], .25f, 4.6f),
        _ => StaticAvatars.Tile(Signs[space]),
    };
}
