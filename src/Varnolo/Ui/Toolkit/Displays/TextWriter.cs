using Stagix;

namespace Varnolo.Ui.Toolkit.Displays;

/// <summary>Types out a text, with pauses after certain characters.</summary>
public sealed class TextWriter : Stagelet
{
    public readonly record struct PauseCharacters(string Character, float PauseTime)
    {
        /// <summary>The total pause that these characters add to a text, in seconds.</summary>
        public float GetTime(ReadOnlySpan<char> text) => Character.Length == 0 ? 0 : text.Count(Character) * PauseTime;

        public static float GetTime(IEnumerable<PauseCharacters> pauses, string text) => pauses.Sum(pause => pause.GetTime(text));
    }

    private CombinedText? _phrase;
    private string _writingText = "";
    private Callback? _callback;
    private double _startTime, _pauseEnd;
    private int _writtenLength;
    private bool _writing;

    /// <summary>How long the whole text takes without the pauses, in seconds.</summary>
    public float WriteTime { get; set; }
    public IReadOnlyList<PauseCharacters> Pauses { get; init; } = [];

    /// <summary>The label to write to. If null, the first one on the node or below it is used.</summary>
    public Label? Text { get; set; }

    public Callback WriteText(CombinedText text)
    {
        Text ??= Node.GetBelow<Label>(onlyActive: false) ?? throw new InvalidOperationException($"[TextWriter] '{Node.Name}' has no text");
        _callback?.Settle();
        _phrase = text;
        _writingText = text.ToString();
        _writtenLength = 0;
        _writing = true;
        _startTime = Stage.Clock.Time;
        _pauseEnd = 0;
        Text.Phrase = null;
        var callback = new Callback();
        _callback = callback;
        return callback;
    }

    protected override void FixedUpdate()
    {
        var now = Stage.Clock.Time;
        if (!_writing || now < _pauseEnd) return;
        var progress = WriteTime > 0 ? (now - _startTime) / WriteTime : 1;
        if (progress >= 1) Finish();
        else WriteTo((int)(progress * _writingText.Length), now);
    }

    // Complete the text, so that it isn't half-written when the node is shown again.
    protected override void OnDisable()
    {
        if (!_writing) return;
        _writing = false;
        Text!.Phrase = _phrase;
        _callback?.Settle();
    }

    private void WriteTo(int length, double now)
    {
        // Don't cut an emoji in half.
        if (length > 0 && char.IsHighSurrogate(_writingText[length - 1])) length--;
        if (length <= _writtenLength) return;
        Text!.Phrase = CombinedText.Untranslated(_writingText[..length]);
        var newText = _writingText.AsSpan(_writtenLength..length);
        var pause = 0f;
        foreach (var characters in Pauses) pause += characters.GetTime(newText);
        _writtenLength = length;
        if (pause <= 0) return;
        _pauseEnd = now + pause;
        // The pause doesn't count as writing time.
        _startTime += pause;
    }

    private void Finish()
    {
        _writing = false;
        Text!.Phrase = _phrase;
        _callback?.Call();
    }
}
