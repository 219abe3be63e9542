using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>The size and importance of a pill-shaped button.</summary>
/// <param name="Depth">How far the button is raised.</param>
public sealed record PillLook(Coat Coat, Vector2 Size, float Depth)
{
    /// <summary>For the main action. A screen has only one.</summary>
    public static readonly PillLook Main = new(Coat.Go, new(584, 2 * Words.Action), 16);

    public static readonly PillLook Side = new(Coat.Lilac, new(400, 2 * Words.Line), 8);
}

/// <summary>A pill-shaped button. Its text is half as high as the button.</summary>
public abstract class PillButton : Widget
{
    private readonly Picture _slab = new();
    private readonly Button _button = new();
    private readonly Stagenode _face;

    private protected PillButton(PillLook look)
    {
        Look = look;
        _face = new("Face") { Inscription };
    }

    public PillLook Look { get; init; }

    public Action? Clicked { get; set; }

    /// <summary>When false, the button is grey and ignores taps.</summary>
    public bool IsInteractable { get; set => Change(ref field, value); } = true;

    public override Vector2 PreferredSize => Look.Size;

    private protected Inscription Inscription { get; } = new() { SignSize = 1.2f };

    /// <summary>Whether something else is shown in place of the button for a while.</summary>
    private protected virtual bool IsCovered => false;

    private protected virtual void Press() => Clicked?.Invoke();

    protected override void Build()
    {
        _button.Clicked = Press;
        Node.Add(_slab);
        Node.Add(_button);
        Node.Add(_face.Fill());
        // Keep the text away from the round ends.
        _face.SizeDelta = -new Vector2(Math.Max(.28f * Node.Size.Y, .11f * Node.Size.X), .36f * Node.Size.Y);
        Refresh();
    }

    private protected virtual void Refresh()
    {
        var isOn = IsInteractable;
        var coat = IsInteractable ? Look.Coat : Coat.Off;
        _button.IsInteractable = isOn && !IsCovered;
        _slab.Enabled = _face.Active = !IsCovered;
        _slab.Sprite = SlabArt.Slab(coat, SlabArt.Pill, Look.Depth);
        Inscription.Words.Style = coat.Words(Node.Size.Y / 2);
        Inscription.Words.Color = isOn ? Color.White : Words.Soft;
        Inscription.Sign.Color = isOn ? Color.White : new(1, 1, 1, .5f);
    }

    private protected void Change<T>(ref T field, T value)
    {
        field = value;
        if (IsOnNode) Refresh();
    }
}
