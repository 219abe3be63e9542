using System.Globalization;

namespace Stagix;

/// <summary>One line that can be typed into. It writes into a label and shows a caret there.</summary>
public sealed class TextField : Stagelet, IPointerClick, IKeyTarget
{
    private const double BlinkSeconds = .5;

    private string _text = "";
    private int _caret;
    private double _typedAt;

    public required Label Label { get; init; }

    /// <summary>A thin upright node that is moved to where typing goes on.</summary>
    public required Stagenode Caret { get; init; }

    /// <summary>Shown as long as there is no text.</summary>
    public Stagenode? Placeholder { get; init; }

    public int MaxLength { get; set; } = 200;
    public Action<string>? Changed { get; set; }
    public Action<string>? Submitted { get; set; }

    public string Text
    {
        get => _text;
        set
        {
            if (value.Length > MaxLength) value = value[..MaxLength];
            if (_text == value) return;
            _text = value;
            _caret = Math.Min(_caret, value.Length);
            Label.Text = value;
            Changed?.Invoke(value);
        }
    }

    private bool IsTyping => Stage.Input.Focus == this;

    public void OnPointerClick(Pointer pointer)
    {
        Stage.Input.Focus = this;
        MoveCaret(_text.Length);
    }

    public void OnText(string text)
    {
        var room = MaxLength - _text.Length;
        if (room <= 0) return;
        text = text.Length > room ? text[..room] : text;
        var caret = _caret + text.Length;
        Text = _text.Insert(_caret, text);
        MoveCaret(caret);
    }

    public void OnKey(Key key, KeyModifiers modifiers)
    {
        switch (key)
        {
            case Key.Backspace when _caret > 0: Remove(Before(_caret), _caret); break;
            case Key.Delete when _caret < _text.Length: Remove(_caret, After(_caret)); break;
            case Key.Left: MoveCaret(Before(_caret)); break;
            case Key.Right: MoveCaret(After(_caret)); break;
            case Key.Home: MoveCaret(0); break;
            case Key.End: MoveCaret(_text.Length); break;
            case Key.Enter:
                Stage.Input.Focus = null;
                Submitted?.Invoke(_text);
                break;
        }
    }

    public void OnFocusLost() => Caret.Active = false;

    protected override void OnDisable()
    {
        if (IsTyping) Stage.Input.Focus = null;
    }

    protected override void Update()
    {
        if (Placeholder != null) Placeholder.Active = _text.Length == 0;
        Caret.Active = IsTyping && (Stage.Clock.UnscaledTime - _typedAt) % (2 * BlinkSeconds) < BlinkSeconds;
        if (!Caret.Active) return;
        var layout = TextLayout.Create(_text, Label.Style);
        var area = Label.Node.Rect;
        var left = Label.Align == TextAlign.Left ? area.XMin : area.Center.X - layout.Width / 2;
        Caret.WorldPosition = Label.Node.ToWorld(new(left + layout.GetCaret(_caret), area.Center.Y));
    }

    private void Remove(int from, int to)
    {
        Text = _text.Remove(from, to - from);
        MoveCaret(from);
    }

    private void MoveCaret(int index) => (_caret, _typedAt) = (Math.Clamp(index, 0, _text.Length), Stage.Clock.UnscaledTime);

    // A step passes a whole character, whatever it is made of.
    private int After(int index) => index >= _text.Length ? index : index + StringInfo.GetNextTextElementLength(_text, index);

    private int Before(int index)
    {
        var at = 0;
        while (at < index && After(at) < index) at = After(at);
        return at;
    }
}
