/*
 * Checks that a shape on an avatar is drawn whole until a mask joins its mask set, and is clipped
 * from then on. The test renders the avatar's draw list into a bitmap and reads single pixels.
 * Adding a mask is followed by notifying the waiters of the set, and the pixels are read again
 * after that.
 */
using SkiaSharp;
using Stagix;
using Varnolo.Art.Avatars;
using Varnolo.Avatars.Rig;

namespace Varnolo.Tests.Shelf;

public class MaskTests
{
    [Fact]
    public void A_shape_is_clipped_only_while_a_mask_exists()
    {
        var shape = new MaskedShape(Box(-1, 1)) { Color = Color.Hex(0xFF00FF), Order = int.MaxValue };
        var masks = new Stagenode("Masks") { new MaskSet() };
        var avatar = AvatarRig.Dress(new(["body_round"], []));
        avatar.Node.Add(new Stagenode("Masked")
        {
            masks,
            new Stagenode("Waiter") { new MaskWaiter(MaskInteraction.VisibleInsideMask), new Stagenode("Shape") { shape } },
        });
        avatar.DrawList.Invalidate();
        Assert.True(IsVisibleAt(-.5f));
        Assert.True(IsVisibleAt(.5f));

        var mask = new Stagenode("Left half") { new AvatarMask(Box(-1, 0)) };
        masks.Add(mask);
        masks.Get<MaskSet>()!.NotifyWaiters();
        Assert.True(IsVisibleAt(-.5f));
        Assert.False(IsVisibleAt(.5f));

        bool IsVisibleAt(float x)
        {
            // Translating and then scaling by 50 maps -1..1 to the 100 pixels of the bitmap, so x
            // = -.5 reads pixel 25, inside the mask, and x = .5 reads pixel 75, outside it.
            using var bitmap = new SKBitmap(100, 100);
            using var canvas = new SKCanvas(bitmap);
            canvas.Translate(50, 50);
            canvas.Scale(50);
            avatar.DrawList.Paint(canvas);
            return bitmap.GetPixel((int)(50 + x * 50), 50) == new SKColor(0xFFFF00FF);
        }
    }

    private static SKPath Box(float left, float right)
    {
        using var builder = new SKPathBuilder();
        builder.AddRect(new(left, -1, right, 1));
        return builder.Detach();
    }
}
