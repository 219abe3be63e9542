using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>A slider with a handle that an artist or an animation clip can move up and down.</summary>
internal sealed class Slider : RigStagelet
{
    public Stagenode? Handle { get; private set; }

    public float GetValue() => Handle?.Position.Y ?? 0;

    protected override void OnCreated() => Handle = Node.Children.FirstOrDefault();
}

/// <summary>Converts the height of a slider to a value between two limits.</summary>
internal abstract class Influencer : RigStagelet
{
    private float _lastValue = float.NaN;

    public Slider? Slider { get; init; }
    public float Min { get; init; }
    public float Max { get; init; } = 1;
    public float Value { get; private set; }

    public void Change(float value)
    {
        Value = Min + Math.Clamp(value, 0, 1) * (Max - Min);
        OnChange();
    }

    protected abstract void OnChange();

    protected override void Update()
    {
        if (Slider?.GetValue() is not { } value || value == _lastValue) return;
        Change(value);
        _lastValue = value;
    }
}
