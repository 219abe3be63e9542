namespace Stagix;

/// <summary>A value between two others, set by dragging along the node's width.</summary>
public sealed class Slider : Stagelet, IPointerDown, IPointerDrag
{
    private float _value;

    public Action<float>? Changed { get; set; }
    public float Minimum { get; init; }
    public float Maximum { get; init; } = 1;
    public bool IsWhole { get; init; }

    /// <summary>Moves along with the value.</summary>
    public Stagenode? Handle { get; init; }

    /// <summary>Filled up to the value.</summary>
    public Picture? Bar { get; init; }

    public float Value
    {
        get => _value;
        set
        {
            value = Math.Clamp(IsWhole ? MathF.Round(value) : value, Minimum, Maximum);
            var isChanged = _value != value;
            _value = value;
            Show();
            if (isChanged) Changed?.Invoke(value);
        }
    }

    private float Share => Maximum > Minimum ? (_value - Minimum) / (Maximum - Minimum) : 0;

    public void OnPointerDown(Pointer pointer) => Follow(pointer);

    public void OnDrag(Pointer pointer) => Follow(pointer);

    protected override void Awake() => Value = _value;

    private void Follow(Pointer pointer)
    {
        var area = Node.Rect;
        Value = Minimum + (Maximum - Minimum) * Math.Clamp((Node.ToLocal(pointer.Position).X - area.XMin) / area.Width, 0, 1);
    }

    private void Show()
    {
        if (Bar != null) Bar.Fill = Share;
        if (Handle != null) Handle.Anchor = new(Share, .5f);
    }
}
