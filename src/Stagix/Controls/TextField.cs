using System.Numerics;

namespace Stagix;

/// <summary>
/// Text that the player can edit. A label displays it and decides where lines break; the field adds the caret and the selection.
/// </summary>
public sealed class TextField : Stagelet, IPointerDown, IPointerDrag, IKeyTarget
{
    /// <summary>How long the caret is visible and then invisible.</summary>
    private const double BlinkSeconds = .5;

    private string _text = "";

    /// <summary>The index of the character after the caret.</summary>
    private int _caret;

    /// <summary>The other end of the selection, which stays in place while the caret moves. Equal to the caret if nothing is selected.</summary>
    private int _anchor;

    /// <summary>What is still being composed. It is shown at the caret, but isn't part of the text yet.</summary>
    private string _composition = "";
    private double _caretMovedAt;
    private float _lineHeight;

    public required Label Label { get; init; }

    /// <summary>A thin vertical node that is moved to where the next character goes.</summary>
    public required Stagenode Caret { get; init; }

    /// <summary>A node that is placed over the selected text.</summary>
    public Stagenode? Selection { get; init; }

    /// <summary>Shown while the field is empty.</summary>
    public Stagenode? Placeholder { get; init; }

    public int MaxLength { get; set; } = 200;
    public Action<string>? Changed { get; set; }
    public Action<string>? Submitted { get; set; }

    public bool IsTyping => IsOnNode && Node.Stage?.Input.Focus == this;

    public string Text
    {
        get => _text;
        set
        {
            value = Clusters.Shorten(value, MaxLength);
            if (_text == value) return;
            _text = value;
            Label.Text = value;
            _caret = Math.Min(_caret, value.Length);
            _anchor = Math.Min(_anchor, value.Length);
            Changed?.Invoke(value);
        }
    }

    /// <summary>The text as it will be when the player leaves the field: <see cref="Text"/> with what is still being composed.</summary>
    public string FinishedText => _text.Insert(_caret, Fit(_composition));

    private bool HasSelection => _caret != _anchor;

    /// <summary>Whether the caret is in the visible half of a blink. It always is right after moving.</summary>
    private bool IsBlinkedOn => (Stage.Clock.UnscaledTime - _caretMovedAt) % (2 * BlinkSeconds) < BlinkSeconds;

    private int SelectionStart => Math.Min(_caret, _anchor);

    private int SelectionEnd => Math.Max(_caret, _anchor);

    /// <summary>Focuses the field and selects its text, so that the first character typed replaces it.</summary>
    public void BeginTyping()
    {
        Stage.Input.Focus = this;
        SelectAll();
    }

    public void OnPointerDown(Pointer pointer)
    {
        Stage.Input.Focus = this;
        MoveCaret(IndexAt(pointer), selects: false);
    }

    public void OnDrag(Pointer pointer) => MoveCaret(IndexAt(pointer), selects: true);

    public void OnText(string text)
    {
        text = string.Concat(text.Where(static character => !char.IsControl(character) && character is not ('\u2028' or '\u2029')));
        text = Fit(text);
        // If there is nothing to insert, for example because the clipboard contains a picture, keep the selected text.
        if (text.Length > 0) Replace(SelectionStart, SelectionEnd, text);
    }

    public void OnComposition(string text)
    {
        if (text.Length > 0 && HasSelection) Replace(SelectionStart, SelectionEnd, "");
        _composition = text;
    }

    public void OnKey(Key key, KeyModifiers modifiers)
    {
        var selects = modifiers.HasFlag(KeyModifiers.Shift);
        var previous = Clusters.Before(_text, _caret);
        var next = Clusters.After(_text, _caret);
        // In right-to-left text, the next character is on the left.
        var (previousKey, nextKey) = Label.RunsFromRight ? (Key.Right, Key.Left) : (Key.Left, Key.Right);
        if (key == previousKey || key == nextKey)
        {
            // Without Shift, an arrow key moves the caret to that end of the selection.
            var leavesSelection = HasSelection && !selects;
            if (key == previousKey) MoveCaret(leavesSelection ? SelectionStart : previous, selects);
            else MoveCaret(leavesSelection ? SelectionEnd : next, selects);
            return;
        }
        switch (key)
        {
            case Key.Backspace or Key.Delete when HasSelection: Replace(SelectionStart, SelectionEnd, ""); break;
            case Key.Backspace: Replace(previous, _caret, ""); break;
            case Key.Delete: Replace(_caret, next, ""); break;
            case Key.Home: MoveCaret(0, selects); break;
            case Key.End: MoveCaret(_text.Length, selects); break;
            case Key.Enter:
                Stage.Input.Focus = null;
                Submitted?.Invoke(_text);
                break;
            case Key.A or Key.C or Key.X or Key.V when modifiers.HasFlag(KeyModifiers.Control): HandleShortcut(key); break;
        }
    }

    public void OnFocusLost()
    {
        // Players already see it in the field, but the system no longer delivers it. In Korean, this would often be the last syllable of a name.
        var composed = _composition;
        _composition = "";
        OnText(composed);
        UpdateDisplay();
    }

    protected override void Awake()
    {
        Label.ReadsTags = false;
        Label.Text = _text;
        _lineHeight = Selection?.Size.Y ?? 0;
        UpdateDisplay();
    }

    protected override void OnDisable()
    {
        if (IsTyping) Stage.Input.Focus = null;
    }

    protected override void Update() => UpdateDisplay();

    private void HandleShortcut(Key key)
    {
        switch (key)
        {
            case Key.A:
                SelectAll();
                break;
            case Key.V:
                OnText(Stage.Input.Clipboard.Text);
                break;
            case Key.C or Key.X when HasSelection:
                Stage.Input.Clipboard.Text = _text[SelectionStart..SelectionEnd];
                if (key == Key.X) Replace(SelectionStart, SelectionEnd, "");
                break;
        }
    }

    private void SelectAll()
    {
        _anchor = 0;
        _caret = _text.Length;
    }

    /// <summary>Returns as much of the text as can replace the selection.</summary>
    private string Fit(string text) => Clusters.Shorten(text, MaxLength - (_text.Length - (SelectionEnd - SelectionStart)));

    private void Replace(int from, int to, string text)
    {
        var changed = string.Concat(_text.AsSpan(0, from), text, _text.AsSpan(to));
        // Move the caret first, so that it is in place when the change is reported.
        MoveCaret(from + text.Length, selects: false);
        Text = changed;
    }

    private void MoveCaret(int index, bool selects)
    {
        _caret = index;
        if (!selects) _anchor = index;
        _caretMovedAt = Stage.Clock.UnscaledTime;
    }

    private int IndexAt(Pointer pointer) => Math.Min(Label.GetIndex(Label.Node.ToLocal(pointer.Position)), _text.Length);

    /// <summary>Shows or hides the caret, the selection and the placeholder, and moves them to their places.</summary>
    private void UpdateDisplay()
    {
        Label.Text = _text.Insert(_caret, _composition);
        if (Placeholder != null) Placeholder.Active = Label.Text.Length == 0;
        var isTyping = IsTyping;
        Caret.Active = isTyping && IsBlinkedOn;
        if (Selection != null) Selection.Active = isTyping && HasSelection;
        if (!isTyping) return;

        var caret = Label.GetCaret(_caret + _composition.Length);
        Caret.WorldPosition = Label.Node.ToWorld(caret);
        if (Selection is { Active: true }) PlaceSelection(Selection, caret, Label.GetCaret(_anchor));
    }

    /// <summary>Places the selection over the text between two carets.</summary>
    private void PlaceSelection(Stagenode selection, Vector2 caret, Vector2 anchor)
    {
        var middle = (caret + anchor) / 2;
        var width = Math.Abs(caret.X - anchor.X);
        // A selection over several lines is shown as a block.
        if (caret.Y != anchor.Y)
        {
            middle.X = Label.Node.Rect.Center.X;
            width = Label.Node.Size.X;
        }
        selection.Size = new Vector2(width, _lineHeight + Math.Abs(caret.Y - anchor.Y));
        selection.WorldPosition = Label.Node.ToWorld(middle);
    }
}
