/*
 * Draws a sign on a pill-shaped slab, with a Button between them for the clicks; Build wires that
 * button both to Clicked and to the slab's sprite, which is chosen whenever the button reports a
 * state.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>A round button with only an icon, such as close, settings or back.</summary>
public sealed class RoundButton(Sprite icon, Action? clicked = null) : Widget
{
    private readonly Picture _slab = new();
    private readonly Button _button = new();

    public Action? Clicked { get; set; } = clicked;

    public bool IsInteractable { get => _button.IsInteractable; set => _button.IsInteractable = value; }

    public override Vector2 PreferredSize => new(96);

    protected override void Build()
    {
        // Reads Clicked at the time of the click, so a callback assigned after Build still counts.
        _button.Clicked = () => Clicked?.Invoke();
        _button.StateChanged = state => _slab.Sprite = SlabArt.Slab(
            state == ButtonState.Disabled ? ColorScheme.Off : ColorScheme.Lilac, SlabArt.Pill, depth: 8);
        Node.Add(_slab);
        Node.Add(_button);
        var iconNode = new Stagenode("Sign") { new Picture(icon) }.Fill(Node.Size.X / 6);
        if (icon == IconArt.Back || icon == IconArt.Onward) iconNode.Add(new RtlIcon());
        Node.Add(iconNode);
    }
}
