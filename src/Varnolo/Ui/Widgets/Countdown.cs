using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets;

/// <summary>A clock icon and the time left, in a groove. The time turns coral for the last seconds, and a sound marks the end.</summary>
public sealed class Countdown : Widget
{
    private static readonly TimeSpan WarningTime = TimeSpan.FromSeconds(10);

    private readonly Noise _endSound = new(UiSounds.Reached);
    private readonly IconLabel _iconLabel = new() { IconSize = 1.2f };
    private long _shownSeconds = -1;

    public Countdown() { }

    public Countdown(TimeSpan time) => TimeLeft = From(time);

    /// <summary>The time left, queried every frame. Null when nothing is being counted.</summary>
    public Func<TimeSpan>? TimeLeft { get; set; }

    /// <summary>Called once, when the time is up.</summary>
    public Action? Ended { get; set; }

    public bool IsCounting => TimeLeft != null;

    /// <summary>The text before the time.</summary>
    public CombinedText? Prefix { get; init; }

    /// <summary>Whether to draw the groove. A countdown on its own background, such as a tag, doesn't need one.</summary>
    public bool HasGroove { get; init; } = true;

    /// <summary>Whether to show a shortened time in a soft colour, for small spaces without room for a clock icon.</summary>
    public bool IsPlain { get; init; }

    public override Vector2 PreferredSize => new(280, 2 * FontSize.Line);

    /// <summary>Starts a countdown and returns a function for the time left. The countdown continues while the window is hidden.</summary>
    public static Func<TimeSpan> From(TimeSpan time)
    {
        var startTime = Stage.Current.Clock.RealTime;
        return () => time - TimeSpan.FromSeconds(Stage.Current.Clock.RealTime - startTime);
    }

    protected override void Build()
    {
        if (HasGroove) Node.Add(new Picture(SlabArt.Groove));
        if (!IsPlain) _iconLabel.Icon.Sprite = MenuIcons.Clock;
        _iconLabel.Icon.Color = Typography.Soft;
        _iconLabel.Label.Style = Typography.Plain with { Size = Node.Size.Y / 2 };
        _iconLabel.Prefix.Phrase = Prefix;
        Node.Add(new Stagenode("Time") { _iconLabel }.Fill(8));
        Update();
    }

    protected override void Update()
    {
        if (TimeLeft == null) return;
        var timeLeft = TimeLeft();
        var seconds = (long)Math.Ceiling(timeLeft.TotalSeconds);
        if (seconds != _shownSeconds)
        {
            _shownSeconds = seconds;
            _iconLabel.Label.Phrase = IsPlain ? Numbers.WriteShort(timeLeft) : Numbers.Write(timeLeft);
            var normalColor = IsPlain ? Typography.Soft : Color.White;
            _iconLabel.Label.Color = timeLeft <= WarningTime ? ColorScheme.Opponent.Top : normalColor;
        }
        if (timeLeft > TimeSpan.Zero) return;
        TimeLeft = null;
        _endSound.Play();
        Ended?.Invoke();
    }
}
