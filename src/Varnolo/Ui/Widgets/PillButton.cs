using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>The colours and size of a pill-shaped button, which show how important it is.</summary>
/// <param name="Depth">How far the button is raised.</param>
public sealed record PillLook(ColorScheme ColorScheme, Vector2 Size, float Depth)
{
    /// <summary>For the main action. A screen has only one.</summary>
    public static readonly PillLook Main = new(ColorScheme.Go, new(584, 2 * FontSize.Action), Depth: 16);

    public static readonly PillLook Side = new(ColorScheme.Lilac, new(400, 2 * FontSize.Line), Depth: 8);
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
        _face = new("Face") { IconLabel };
    }

    public PillLook Look { get; init; }

    public Action? Clicked { get; set; }

    /// <summary>When false, the button is grey and ignores taps.</summary>
    public bool IsInteractable { get; set => Change(ref field, value); } = true;

    /// <summary>How much of one end is behind something else. A long text shrinks, so that it isn't covered.</summary>
    public float CoveredWidth { get; set => Change(ref field, value); }

    public override Vector2 PreferredSize => Look.Size;

    private protected IconLabel IconLabel { get; } = new() { IconSize = 1.2f };

    /// <summary>Whether something else, such as a countdown, is shown in place of the button.</summary>
    private protected virtual bool IsCovered => false;

    private protected virtual void Press() => Clicked?.Invoke();

    protected override void Build()
    {
        _button.Clicked = Press;
        Node.Add(_slab);
        Node.Add(_button);
        Node.Add(_face.Fill());
        Refresh();
    }

    private protected virtual void Refresh()
    {
        var colorScheme = IsInteractable ? Look.ColorScheme : ColorScheme.Off;
        _button.IsInteractable = IsInteractable && !IsCovered;
        _face.Active = !IsCovered;
        // Keep the text away from the round ends.
        var roundEnds = Math.Max(.28f * Node.Size.Y, .11f * Node.Size.X);
        _face.SizeDelta = -new Vector2(Math.Max(roundEnds, 2 * CoveredWidth), .36f * Node.Size.Y);
        _slab.Enabled = !IsCovered;
        _slab.Sprite = SlabArt.Slab(colorScheme, SlabArt.Pill, Look.Depth);
        IconLabel.Label.Style = colorScheme.TextStyle(Node.Size.Y / 2);
        IconLabel.Label.Color = IsInteractable ? Color.White : Typography.Soft;
        IconLabel.Icon.Color = IsInteractable ? Color.White : new(1, 1, 1, .5f);
    }

    private protected void Change<T>(ref T field, T value)
    {
        field = value;
        if (IsOnNode) Refresh();
    }
}
