/*
 * Turns a running countdown into a sentence, which Update rewrites only when the whole second
 * changes; reaching zero writes it a last time and calls Ended.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>A sentence that contains the time left until something happens.</summary>
/// <param name="write">Inserts the time into the sentence.</param>
public sealed class CountdownText(TimeSpan time, Func<CombinedText, CombinedText> write) : Widget
{
    private readonly Func<TimeSpan> _getTimeLeft = Countdown.From(time);
    private readonly Label _label = new(CombinedText.Empty, Typography.Text) { Fit = TextFit.Shrink };
    /// <summary>
    /// Below the lowest possible value, 0, so the first Update writes the text even if no time is
    /// left.
    /// </summary>
    private long _shownSeconds = -1;

    /// <summary>Called when the time is up.</summary>
    public Action? Ended { get; init; }

    public TextStyle Style { init => _label.Style = value; }

    public TextAlign Align { init => _label.Align = value; }

    public override Vector2 PreferredSize => new(PopupFrame.ContentWidth, 56);

    protected override void Build()
    {
        Node.Add(_label);
        Update();
    }

    protected override void Update()
    {
        var timeLeft = _getTimeLeft();
        // Rounding up shows 2.1 seconds as 3, so 0 means the time is up. Values stop at 0, so
        // Ended isn't called again.
        var seconds = Math.Max(0, (long)Math.Ceiling(timeLeft.TotalSeconds));
        if (seconds == _shownSeconds) return;
        _shownSeconds = seconds;
        _label.Phrase = write(Numbers.Write(timeLeft));
        if (seconds == 0) Ended?.Invoke();
    }
}
