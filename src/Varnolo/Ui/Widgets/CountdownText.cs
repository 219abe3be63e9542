using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>A sentence about something that happens by itself, with the time left until then.</summary>
/// <param name="write">Inserts the time into the sentence.</param>
public sealed class CountdownText(TimeSpan time, Func<CombinedText, CombinedText> write) : Widget
{
    private readonly Func<TimeSpan> _left = Countdown.From(time);
    private readonly Label _label = new(CombinedText.Empty, Typography.Text) { Fit = TextFit.Shrink };
    private long _shown = -1;

    public override Vector2 PreferredSize => new(PopupFrame.ContentWidth, 56);

    protected override void Build()
    {
        Node.Add(_label);
        Update();
    }

    protected override void Update()
    {
        var left = _left();
        var seconds = (long)Math.Ceiling(left.TotalSeconds);
        if (seconds == _shown) return;
        _shown = seconds;
        _label.Phrase = write(Numbers.Write(left));
    }
}
