namespace Stagix;

/// <summary>
/// Text that the player can edit. A label displays it and decides where lines break; the field adds the caret and the selection.
/// </summary>
public sealed class TextField : Stagelet, IPointerDown, IPointerDrag, IKeyTarget
{
    private const double BlinkSeconds = .5;

    private string _text = "";

    // The indices where the selection ends and begins. They are equal if nothing is selected.
    private int _caret, _anchor;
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

    private int SelectionStart => Math.Min(_caret, _anchor);

    private int SelectionEnd => Math.Max(_caret, _anchor);

    /// <summary>Focuses the field and selects its text, so that the first character typed replaces it.</summary>
    public void BeginTyping()
    {
        Stage.Input.Focus = this;
        HandleShortcut(Key.A);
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
        text = Clusters.Shorten(text, MaxLength - _text.Length + SelectionEnd - SelectionStart);
        // If there is nothing to insert, for example because the clipboard contains a picture, keep the selected text.
        if (text.Length > 0) Replace(SelectionStart, SelectionEnd, text);
    }

    public void OnKey(Key key, KeyModifiers modifiers)
    {
        var selects = modifiers.HasFlag(KeyModifiers.Shift);
        var hasSelection = _caret != _anchor;
        // In right-to-left text, the next character is on the left.
        if (Label.RunsFromRight) key = key switch { Key.Left => Key.Right, Key.Right => Key.Left, _ => key };
        switch (key)
        {
            case Key.Backspace or Key.Delete when hasSelection: Replace(SelectionStart, SelectionEnd, ""); break;
            case Key.Backspace: Replace(Clusters.Before(_text, _caret), _caret, ""); break;
            case Key.Delete: Replace(_caret, Clusters.After(_text, _caret), ""); break;
            case Key.Left: MoveCaret(hasSelection && !selects ? SelectionStart : Clusters.Before(_text, _caret), selects); break;
            case Key.Right: MoveCaret(hasSelection && !selects ? SelectionEnd : Clusters.After(_text, _caret), selects); break;
            case Key.Home: MoveCaret(0, selects); break;
            case Key.End: MoveCaret(_text.Length, selects); break;
            case Key.Enter:
                Stage.Input.Focus = null;
                Submitted?.Invoke(_text);
                break;
            case Key.A or Key.C or Key.X or Key.V when modifiers.HasFlag(KeyModifiers.Control): HandleShortcut(key); break;
        }
    }

    public void OnFocusLost() => ShowCaret();

    protected override void Awake()
    {
        Label.ReadsTags = false;
        Label.Text = _text;
        _lineHeight = Selection?.Size.Y ?? 0;
        ShowCaret();
    }

    protected override void OnDisable()
    {
        if (IsTyping) Stage.Input.Focus = null;
    }

    protected override void Update() => ShowCaret();

    private void HandleShortcut(Key key)
    {
        if (key == Key.A)
        {
            _anchor = 0;
            _caret = _text.Length;
        }
        else if (key == Key.V) OnText(Stage.Input.Clipboard.Text);
        else if (_caret != _anchor)
        {
            Stage.Input.Clipboard.Text = _text[SelectionStart..SelectionEnd];
            if (key == Key.X) Replace(SelectionStart, SelectionEnd, "");
        }
    }

    private void Replace(int from, int to, string text)
    {
        // Moves the caret first, so that it is in place when the change is reported.
        var changed = string.Concat(_text.AsSpan(0, from), text, _text.AsSpan(to));
        MoveCaret(from + text.Length, selects: false);
        Text = changed;
    }

    private void MoveCaret(int index, bool selects)
    {
        _caret = index;
        if (!selects) _anchor = index;
        _caretMovedAt = Stage.Clock.UnscaledTime;
    }

    private int IndexAt(Pointer pointer) => Label.GetIndex(Label.Node.ToLocal(pointer.Position));

    private void ShowCaret()
    {
        if (Placeholder != null) Placeholder.Active = _text.Length == 0;
        var isTyping = IsTyping;
        Caret.Active = isTyping && (Stage.Clock.UnscaledTime - _caretMovedAt) % (2 * BlinkSeconds) < BlinkSeconds;
        if (Selection != null) Selection.Active = isTyping && _caret != _anchor;
        if (!isTyping) return;

        var caret = Label.GetCaret(_caret);
        Caret.WorldPosition = Label.Node.ToWorld(caret);
        if (Selection is not { Active: true }) return;
        var anchor = Label.GetCaret(_anchor);
        var middle = (caret + anchor) / 2;
        var width = Math.Abs(caret.X - anchor.X);
        // A selection over several lines is shown as a block.
        if (caret.Y != anchor.Y)
        {
            middle.X = Label.Node.Rect.Center.X;
            width = Label.Node.Size.X;
        }
        Selection.Size = new(width, _lineHeight + Math.Abs(caret.Y - anchor.Y));
        Selection.WorldPosition = Label.Node.ToWorld(middle);
    }
}
