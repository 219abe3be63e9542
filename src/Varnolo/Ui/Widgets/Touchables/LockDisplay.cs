using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Toolkit;

namespace Varnolo.Ui.Widgets.Touchables;

/// <summary>The padlock over something locked. It is visible until the owner unlocks it.</summary>
public sealed class LockDisplay : Widget
{
    /// <summary>The time from the start of unlocking until the content behind the padlock may appear.</summary>
    public const float SecondsToUnlock = 1.2f;

    private static readonly Clip StillLocked = new(
        new(ClipProperty.Rotation, new Curve(new(0, 0), new(.08f, 14), new(.2f, -12), new(.32f, 8), new(.42f, 0))),
        new(ClipProperty.Scale, Curve.Between(1, 1, .42f, Curve.Settle)));
    private static readonly Clip Opening = new(new ClipTrack(ClipProperty.Scale, new Curve(new(0, 1), new(.2f, 1.3f), new(.5f, 0))));

    private readonly ClipPlayer _motion = new();
    private readonly Stagenode _panel;
    private bool _isLocked = true;

    public LockDisplay() => _panel = new("Padlock") { new Picture(GemArt.Lock), _motion };

    public override Vector2 PreferredSize => new(88);

    public void SetLocked(bool locked)
    {
        _isLocked = locked;
        _panel.Active = locked;
        if (locked) _motion.Pose(StillLocked);
    }

    /// <summary>Shakes the padlock when the player taps something that is still locked.</summary>
    public void ShowLocked() => _motion.Play(StillLocked);

    /// <summary>Opens the padlock. The returned callback is called when the content behind it may appear.</summary>
    public Callback Unlock()
    {
        _isLocked = false;
        _motion.Play(Opening, ended: _ => _panel.Active = _isLocked);
        return Callback.After(SecondsToUnlock);
    }

    protected override void Build() => Node.Add(_panel.Fill());
}
