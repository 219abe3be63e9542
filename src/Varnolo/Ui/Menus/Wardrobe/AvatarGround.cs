/*
 * Supplies the wardrobe's pictures: a background for each avatar scene, which CustomizeDisplay
 * puts behind the avatar, and an icon for each part of the body, which it puts on the buttons for
 * the kinds. SignOf throws for a part that it doesn't list, so a part added to CustomizeDisplay's
 * list needs an icon here too, or building the buttons fails.
 */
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
        // The scene comes first because the light is translucent and has to lie over it.
        scene.Paint(canvas, area);
        // Both colours are white, so only the opacity falls, from 150 in the middle to 0 at .7 of
        // the height. In an area 560 high, that is 392 from the middle.
        using var light = Painters.Round(new(area.MidX, area.MidY), area.Height * .7f, SKColors.White.WithAlpha(150), SKColors.White.WithAlpha(0));
        using var paint = new SKPaint { Shader = light };
        canvas.DrawRect(area, paint);
    }));

    public static Sprite Of(AvatarScene scene) => Grounds[scene];

    /// <summary>Returns an icon for a part of the avatar, such as its clothes.</summary>
    public static Sprite SignOf(string space) => space switch
    {
        AvatarSpaces.Hair => StaticAvatars.Tile("hair_bob"),
        AvatarSpaces.Hats => StaticAvatars.Tile("hat_felt"),
        AvatarSpaces.Clothes => StaticAvatars.Detail("clothes_hoodie", middle: 1.05f, scale: 1.4f),
        AvatarSpaces.Glasses => StaticAvatars.Detail("glasses_round", middle: .02f, scale: 2.4f),
        AvatarSpaces.Jewelry => StaticAvatars.Detail("jewelry_pearls", middle: .74f, scale: 2.4f),
        AvatarSpaces.FacialHair => StaticAvatars.Detail("beard_moustache", middle: .18f, scale: 3.2f),
        AvatarSpaces.Eyes => StaticAvatars.Detail("eyes_lashes", middle: .01f, scale: 3.6f),
        AvatarSpaces.Nose => StaticAvatars.Detail("nose_button", middle: .09f, scale: 6.5f),
        AvatarSpaces.Mouth => StaticAvatars.Detail("mouth_smile", middle: .25f, scale: 4.6f),
        AvatarSpaces.Body => StaticAvatars.Tile("body_round"),
        _ => throw new ArgumentOutOfRangeException(nameof(space), space, "The wardrobe has no such part"),
    };
}
