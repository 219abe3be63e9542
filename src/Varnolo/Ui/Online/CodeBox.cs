using System.Numerics;
using System.Text;
using Stagix;
using Varnolo.Art;
using Varnolo.Online.Referee;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>
/// A text box for the code of a room, with a box for each letter. Typed letters replace those that are already there, so players can correct a single one.
/// Characters that can't be in a code are removed, such as spaces in pasted text.
/// </summary>
internal sealed class CodeBox : Widget, IPointerDown, IKeyTarget
{
    public const string Letters = MatchQueue.RoomCodeLetters;

    private const float Gap = 16;
    private const char Empty = ' ';

    private readonly char[] _code;
    private readonly Label[] _letters;
    private readonly Stagenode[] _highlights;

    /// <summary>The box for the next letter. There are no empty boxes before it.</summary>
    private int _nextBox;

    /// <summary>The letters that the player has typed since they last selected a box or deleted a letter.</summary>
    private string _typedInARow = "";

    /// <summary>What the player is still composing, for example with a Chinese keyboard.</summary>
    private string _composition = "";

    public CodeBox(int length)
    {
        _code = [.. Enumerable.Repeat(Empty, length)];
        _letters = [.. _code.Select(static _ => new Label(Typography.Bold(96)))];
        _highlights = [.. _code.Select(static _ => new Stagenode("Next") { new Picture(CardArt.Chosen) }.Fill())];
    }

    public Action? Changed { get; init; }

    public Action? Submitted { get; init; }

    /// <summary>The code. If the player has deleted a letter in the middle, there is a space.</summary>
    public string Text
    {
        get => new string(_code).TrimEnd(Empty);
        init => value.CopyTo(_code);
    }

    public bool IsComplete => !_code.Contains(Empty);

    public override Vector2 PreferredSize => new(PopupFrame.ContentWidth + 64, 152);

    /// <summary>Whether the boxes only show the code of the player's own room.</summary>
    public bool IsReadOnly { get; init; }

    private bool IsTyping => Stage.Input.Focus == this;

    private float BoxWidth => (Node.Size.X + Gap) / _code.Length - Gap;

    /// <summary>Focuses the first empty box or, if the code is complete, the first letter.</summary>
    public void BeginTyping()
    {
        Stage.Input.Focus = this;
        SelectBox(IsComplete ? 0 : _code.Length);
    }

    public void OnPointerDown(Pointer pointer)
    {
        if (IsReadOnly) return;
        Stage.Input.Focus = this;
        var distance = Node.ToLocal(pointer.Position).X + Node.Size.X / 2;
        SelectBox((int)(distance / (BoxWidth + Gap)));
    }

    public void OnText(string text)
    {
        // Japanese keyboards type wide letters. Normalisation replaces them with ordinary ones.
        var letters = text.Normalize(NormalizationForm.FormKC).ToUpperInvariant().Where(Letters.Contains);
        var typed = string.Concat(letters.Take(_code.Length));
        var typedInARow = _typedInARow + typed;
        // A whole code replaces the old one, whichever box was selected.
        if (typedInARow.Length >= _code.Length)
        {
            typed = typedInARow[^_code.Length..];
            typedInARow = "";
            SelectBox(0);
        }
        foreach (var letter in typed)
        {
            _code[_nextBox] = letter;
            SelectBox(_nextBox + 1);
        }
        _typedInARow = typedInARow;
        Changed?.Invoke();
    }

    public void OnKey(Key key, KeyModifiers modifiers)
    {
        switch (key)
        {
            case Key.Left: SelectBox(_nextBox - 1); break;
            case Key.Right: SelectBox(_nextBox + 1); break;
            case Key.Home: SelectBox(0); break;
            case Key.End: SelectBox(_code.Length); break;
            case Key.Backspace or Key.Delete: DeleteLetter(); break;
            case Key.V when modifiers.HasFlag(KeyModifiers.Control): OnText(Stage.Input.Clipboard.Text); break;
            case Key.Enter:
                Stage.Input.Focus = null;
                Submitted?.Invoke();
                break;
        }
    }

    public void OnComposition(string text) => _composition = text;

    public void OnFocusLost()
    {
        // The system no longer delivers these letters.
        var composed = _composition;
        _composition = "";
        if (composed != "") OnText(composed);
    }

    protected override void Build()
    {
        for (var i = 0; i < _code.Length; i++)
        {
            var x = (i + .5f) * BoxWidth + i * Gap - Node.Size.X / 2;
            Node.Add(new Stagenode("Socket", Rect.Around(x, 0, BoxWidth, Node.Size.Y))
            {
                new Picture(SlabArt.Socket) { CatchesInput = true },
                _highlights[i],
                _letters[i],
            });
        }
        Show();
    }

    protected override void Update() => Show();

    protected override void OnDisable()
    {
        if (IsTyping) Stage.Input.Focus = null;
    }

    private void SelectBox(int box)
    {
        var lastBox = IsComplete ? _code.Length - 1 : Array.IndexOf(_code, Empty);
        _nextBox = Math.Clamp(box, 0, lastBox);
        _typedInARow = "";
    }

    /// <summary>Deletes the letter in the selected box or, if that is empty, the one before it.</summary>
    private void DeleteLetter()
    {
        SelectBox(_code[_nextBox] == Empty ? _nextBox - 1 : _nextBox);
        _code[_nextBox] = Empty;
        Changed?.Invoke();
    }

    /// <summary>Shows each letter in its box, and highlights the box for the next one.</summary>
    private void Show()
    {
        for (var i = 0; i < _code.Length; i++)
        {
            _letters[i].Phrase = CombinedText.Untranslated($"{_code[i]}");
            _highlights[i].Active = IsTyping && i == _nextBox;
        }
    }
}
