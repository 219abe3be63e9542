using Stagix;

namespace Varnolo.Ui.Widgets.Touchables;

/// <summary>Tints pictures or texts depending on the state of their menu object, either immediately or gradually.</summary>
internal class ActivationTint : Stagelet, IActivatable
{
    private const float Tolerance = 1e-5f;

    private Color _current, _target;

    public required IReadOnlyList<Graphic> Elements { get; init; }
    public Color ActiveColor { get; init; } = Color.White;
    public Color InactiveColor { get; init; } = new(.5f, .5f, .5f);
    public bool Fade { get; init; }

    /// <summary>The speed of the fade. Each frame covers this fraction of the remaining difference, multiplied by the frame time in seconds.</summary>
    public float FadeSpeed { get; init; } = 2;

    public void Activate(bool isActive)
    {
        _target = isActive ? ActiveColor : InactiveColor;
        if (!Fade) Apply(_target);
    }

    protected override void Awake()
    {
        _target = InactiveColor;
        Apply(InactiveColor);
    }

    protected override void Update()
    {
        if (!Fade || _current == _target) return;
        var next = Color.Lerp(_current, _target, FadeSpeed * Stage.Clock.Delta);
        Apply(IsClose(next, _target) ? _target : next);
    }

    private static bool IsClose(Color first, Color second) =>
        Math.Abs(first.R - second.R) + Math.Abs(first.G - second.G) + Math.Abs(first.B - second.B) + Math.Abs(first.A - second.A) < Tolerance;

    private void Apply(Color color)
    {
        _current = color;
        foreach (var element in Elements) element.Color = color;
    }
}

/// <summary>Tints texts. It has its own type, so that a menu object can give its texts other colours than its pictures.</summary>
internal sealed class ActivationTintText : ActivationTint;

/// <summary>Greys out pictures while their button is locked.</summary>
internal sealed class LockedTint : Stagelet, ILockable
{
    public required IReadOnlyList<Graphic> Elements { get; init; }
    public Color UnlockedColor { get; init; } = Color.White;
    public Color LockedColor { get; init; } = new(.5f, .5f, .5f);

    public void Lock(bool locked)
    {
        foreach (var element in Elements) element.Color = locked ? LockedColor : UnlockedColor;
    }
}
