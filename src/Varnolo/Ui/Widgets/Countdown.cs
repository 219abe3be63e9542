using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets;

/// <summary>A clock and the time left, in a groove. It turns coral for the last seconds and makes a sound at the end.</summary>
public sealed class Countdown : Widget
{
    private static readonly TimeSpan Last = TimeSpan.FromSeconds(10);

    private readonly Noise _over = new(UiSounds.Reached);
    private readonly IconLabel _face = new() { IconSize = 1.2f };
    private long _shown = -1;

    public Countdown() { }

    public Countdown(TimeSpan time) => Left = From(time);

    /// <summary>The time left, queried in every frame. Null when nothing is being counted.</summary>
    public Func<TimeSpan>? Left { get; set; }

    /// <summary>Called once, when the time is up.</summary>
    public Action? Ended { get; set; }

    public bool IsCounting => Left != null;

    /// <summary>The text before the time.</summary>
    public CombinedText? Lead { get; init; }

    /// <summary>False when the countdown is already on a background, such as a tag.</summary>
    public bool HasGroove { get; init; } = true;

    /// <summary>Whether to show only the largest unit in a soft colour, where there is no room for a clock.</summary>
    public bool IsPlain { get; init; }

    public override Vector2 PreferredSize => new(280, 2 * Typography.Line);

    /// <summary>Counts down from now on, even while the window is hidden.</summary>
    public static Func<TimeSpan> From(TimeSpan time)
    {
        var begun = Stage.Current.Clock.RealTime;
        return () => time - TimeSpan.FromSeconds(Stage.Current.Clock.RealTime - begun);
    }

    protected override void Build()
    {
        if (HasGroove) Node.Add(new Picture(SlabArt.Groove));
        if (!IsPlain) _face.Icon.Sprite = MenuIcons.Clock;
        _face.Icon.Color = Typography.Soft;
        _face.Label.Style = Typography.Plain with { Size = Node.Size.Y / 2 };
        _face.Prefix.Phrase = Lead;
        Node.Add(new Stagenode("Time") { _face }.Fill(8));
        Update();
    }

    protected override void Update()
    {
        if (Left == null) return;
        var left = Left();
        var seconds = (long)Math.Ceiling(left.TotalSeconds);
        if (seconds != _shown)
        {
            _shown = seconds;
            _face.Label.Phrase = IsPlain ? Numbers.WriteShort(left) : Numbers.Write(left);
            _face.Label.Color = left <= Last ? ColorScheme.Opponent.Top : IsPlain ? Typography.Soft : Color.White;
        }
        if (left > TimeSpan.Zero) return;
        Left = null;
        _over.Play();
        Ended?.Invoke();
    }
}
