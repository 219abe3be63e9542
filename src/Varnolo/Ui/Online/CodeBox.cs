using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Online.Referee;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>A text box for the code of a room, with a box for each letter. Characters that can't be in a code are removed, such as spaces in pasted text.</summary>
internal sealed class CodeBox : Widget
{
    public const string Letters = MatchQueue.RoomCodeLetters;

    private const float Gap = 16;

    private readonly Label[] _letters;
    private readonly Stagenode[] _highlights;
    private readonly TextField _field;

    public CodeBox(int length)
    {
        _letters = [.. Enumerable.Range(0, length).Select(static _ => new Label(Typography.Bold(96)))];
        _highlights = [.. _letters.Select(static _ => new Stagenode("Next") { new Picture(CardArt.Chosen) }.Fill())];
        _field = new() { Label = new(Typography.Plain), Caret = new("Caret"), MaxLength = 80, Changed = Clean };
    }

    public Action<string>? Changed { get; init; }

    public Action? Submitted { get; init; }

    public string Text { get => _field.Text; set => _field.Text = value; }

    public override Vector2 PreferredSize => new(PopupFrame.ContentWidth + 64, 152);

    /// <summary>Whether the boxes only show the code of the player's own room.</summary>
    public bool IsReadOnly { get; init; }

    protected override void Build()
    {
        var width = (Node.Size.X - (_letters.Length - 1) * Gap) / _letters.Length;
        for (var i = 0; i < _letters.Length; i++)
        {
            var x = (i + .5f) * width + i * Gap - Node.Size.X / 2;
            Node.Add(new Stagenode("Socket", Rect.Around(x, 0, width, Node.Size.Y))
            {
                new Picture(SlabArt.Socket) { CatchesInput = true },
                _highlights[i],
                _letters[i],
            });
        }
        if (!IsReadOnly)
        {
            _field.Submitted = _ => Submitted?.Invoke();
            Node.Add(_field);
            // The text field needs a label to write to. It is hidden, because the boxes show the text. It is to the left of the boxes, so that a tap on any
            // of them moves the caret to the end of the code.
            var text = new Stagenode("Text", Rect.Around(-Node.Size.X, 0, 0, 0)) { _field.Label };
            Node.Add(new Stagenode("Typed") { new Group { Alpha = 0 }, text, _field.Caret }.Fill());
        }
        Show();
    }

    protected override void Update() => Show();

    private void Clean(string typed)
    {
        var code = string.Concat(typed.ToUpperInvariant().Where(Letters.Contains).Take(_letters.Length));
        // Setting the text calls this method again.
        if (code != typed) _field.Text = code;
        else Changed?.Invoke(code);
    }

    /// <summary>Shows each letter in its box, and highlights the box for the next one.</summary>
    private void Show()
    {
        var nextBox = Math.Min(Text.Length, _letters.Length - 1);
        for (var i = 0; i < _letters.Length; i++)
        {
            _letters[i].Phrase = i < Text.Length ? CombinedText.Untranslated($"{Text[i]}") : null;
            _highlights[i].Active = _field.IsTyping && i == nextBox;
        }
    }
}
