/*
 * Places a face, a name and a rename button on a slab, measured from the plate's centre, so that
 * the name takes up any extra width.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>Shows the player's face and name as others see them, with a button to change the name.</summary>
internal sealed class PlayerPlate(PlayerProfile player, Action rename) : Widget
{
    public override Vector2 PreferredSize => new(Grid.Width, 176);

    protected override void Build()
    {
        var width = Node.Size.X;
        var height = Node.Size.Y;
        Node.Add(new Picture(SlabArt.Slab(ColorScheme.Frame, 64, 12)));
        Node.Add(new Stagenode("Face", Rect.Around(104 - width / 2, 0, height - 24, height - 24)) { new Picture(Faces.Of("You", Palette.Player)) });
        // The name starts 240 from the left edge and ends 160 before the right one, which leaves
        // 24 to the button.
        Node.Add(new UsernameDisplay(player).In(Rect.Around(40, 0, width - 400, 80)));
        Node.Add(new RoundButton(MenuIcons.Pencil, rename).In(Rect.Around(width / 2 - 88, 0, 96, 96)));
        Node.Add(new RtlLayout());
    }
}
