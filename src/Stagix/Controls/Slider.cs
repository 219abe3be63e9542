using System.Numerics;

namespace Stagix;

/// <summary>Sets a value between a minimum and a maximum by dragging along the node. A disabled slider only shows the value.</summary>
public sealed class Slider : Stagelet, IPointerDown, IPointerDrag
{
    private float _value;

    public Action<float>? Changed { get; set; }
    public float Minimum { get; init; }
    public float Maximum { get; init; } = 1;
    public bool HasWholeNumbers { get; init; }

    /// <summary>The direction in which the value increases.</summary>
    public FillDirection Direction { get; init; }

    /// <summary>A node that moves along with the value.</summary>
    public Stagenode? Handle { get; init; }

    /// <summary>A picture that is filled up to the value.</summary>
    public Picture? Bar { get; init; }

    public float Value
    {
        get => _value;
        set
        {
            // The limits may not be set yet while the slider is being constructed.
            var fitted = IsOnNode ? Fit(value) : value;
            if (_value == fitted) return;
            _value = fitted;
            if (!IsOnNode) return;
            Show();
            Changed?.Invoke(fitted);
        }
    }

    /// <summary>The position of the value between the minimum (0) and the maximum (1).</summary>
    public float Share => Maximum > Minimum ? (_value - Minimum) / (Maximum - Minimum) : 0;

    public void OnPointerDown(Pointer pointer) => Follow(pointer);

    public void OnDrag(Pointer pointer) => Follow(pointer);

    protected override void Awake()
    {
        _value = Fit(_value);
        if (Bar != null) Bar.FillDirection = Direction;
        Show();
    }

    private float Fit(float value) => Math.Clamp(HasWholeNumbers ? MathF.Round(value) : value, Minimum, Maximum);

    private void Follow(Pointer pointer)
    {
        var area = Node.Rect;
        // The pointer's position in the node, from 0 to 1.
        var place = (Node.ToLocal(pointer.Position) - new Vector2(area.XMin, area.YMin)) / area.Size;
        var share = Direction switch
        {
            FillDirection.Right => place.X,
            FillDirection.Left => 1 - place.X,
            FillDirection.Up => place.Y,
            _ => 1 - place.Y,
        };
        Value = Minimum + (Maximum - Minimum) * Math.Clamp(share, 0, 1);
    }

    private void Show()
    {
        if (Bar != null) Bar.Fill = Share;
        if (Handle != null)
            Handle.Anchor = Direction switch
            {
                FillDirection.Right => new(Share, .5f),
                FillDirection.Left => new(1 - Share, .5f),
                FillDirection.Up => new(.5f, Share),
                _ => new(.5f, 1 - Share),
            };
    }
}
