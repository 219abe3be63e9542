/*
 * Joins a TextField to the parts that show its state. The constructor hands the field its text
 * label, caret, selection and placeholder, and Build later puts those same objects in the node
 * tree, sized from the node. A change reported by the field goes through NotifyChanged, which
 * updates the count before it tells the owner. The text itself is held by the field, and the
 * properties here only pass it on.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>A text box with a placeholder that says what to enter.</summary>
public sealed class InputBox : Widget
{
    private const float Edge = 44;

    private static readonly Sprite Plain = SlabArt.Slab(ColorScheme.Sun, corner: 2, depth: 0);

    private readonly Label _text = new(Typography.Text) { Align = TextAlign.Left, Fit = TextFit.WrapAndShrink };
    private readonly Label _count = new(Typography.Caption) { Align = TextAlign.Right };
    private readonly Stagenode _caret = new("Caret", Rect.Around(0, 0, 4, 44)) { new Picture(Plain) };
    private readonly Stagenode _selection = new("Selection", Rect.Around(0, 0, 0, 56)) { new Picture(Plain) { Color = new(1, 1, 1, .3f) } };
    private readonly Stagenode _placeholder;
    private readonly TextField _field;

    public InputBox(CombinedText placeholder, int maxLength)
    {
        _placeholder = new("Placeholder") { new Label(placeholder, Typography.Text with { Color = Typography.Soft }) { Align = TextAlign.Left } };
        _field = new()
        {
            Label = _text, Caret = _caret, Selection = _selection, Placeholder = _placeholder, MaxLength = maxLength, Changed = _ => NotifyChanged(),
        };
    }

    public Action<string>? Changed { get; set; }

    public Action<string>? Submitted { get => _field.Submitted; set => _field.Submitted = value; }

    public string Text { get => _field.Text; set => _field.Text = value; }

    /// <inheritdoc cref="TextField.FinishedText"/>
    public string FinishedText => _field.FinishedText;

    /// <summary>Whether to show how much of the maximum length is used.</summary>
    public bool HasCount { get; init; } = true;

    public Sprite Socket { get; init; } = SlabArt.Socket;

    public override Vector2 PreferredSize => new(PopupFrame.ContentWidth, 248);

    /// <inheritdoc cref="TextField.BeginTyping"/>
    public void BeginTyping() => _field.BeginTyping();

    protected override void Build()
    {
        // Leaves 44 free at each side and 24 above and below, so the preferred height of 248 gives
        // a text area 200 high. The placeholder takes the same area, which makes it coincide with
        // the text.
        var area = Rect.Around(0, 0, Node.Size.X - 2 * Edge, Node.Size.Y - 48);
        _placeholder.Size = area.Size;
        _placeholder.Position = default;
        Node.Add(new Picture(Socket) { CatchesInput = true });
        Node.Add(_field);
        Node.Add(_placeholder);
        Node.Add(_selection);
        Node.Add(new Stagenode("Text", area) { _text });
        Node.Add(_caret);
        // The centre is 40 above the lower edge: at a height of 248, y is 40 - 124 = -84.
        if (HasCount) Node.Add(new Stagenode("Count", Rect.Around(0, 40 - Node.Size.Y / 2, area.Width, 32)) { _count });
        Node.Add(new RtlLayout());
        // Fills in the count before anything is typed. A Changed handler that is already set is
        // called here too.
        NotifyChanged();
    }

    /// <summary>
    /// Reads the text from the field instead of taking it as an argument, so that Build can call it
    /// as well.
    /// </summary>
    private void NotifyChanged()
    {
        _count.Phrase = Phrases.NumberOf(_field.Text.Length, _field.MaxLength);
        Changed?.Invoke(_field.Text);
    }
}
