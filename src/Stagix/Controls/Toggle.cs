namespace Stagix;

/// <summary>A group of toggles of which at most one is on.</summary>
public sealed class ToggleGroup
{
    internal List<Toggle> Toggles { get; } = [];

    /// <summary>Whether the player can switch off the toggle that is on.</summary>
    public bool AllowsNone { get; init; }
}

/// <summary>A switch that is on or off. Add a button to the same node to make presses visible.</summary>
public sealed class Toggle : Stagelet, IPointerClick
{
    private bool _isOn;

    public Action<bool>? Changed { get; set; }

    /// <summary>A node that is only visible while the toggle is on.</summary>
    public Stagenode? Mark { get; init; }

    public ToggleGroup? Group { get; init; }

    public bool IsOn
    {
        get => _isOn;
        set
        {
            if (_isOn == value) return;
            _isOn = value;
            if (!IsOnNode) return;
            Show();
            Changed?.Invoke(value);
        }
    }

    public void OnPointerClick(Pointer pointer)
    {
        var mustStayOn = IsOn && Group is { AllowsNone: false };
        if (!mustStayOn) IsOn = !IsOn;
    }

    protected override void Awake()
    {
        Group?.Toggles.Add(this);
        Show();
    }

    protected override void OnDestroy() => Group?.Toggles.Remove(this);

    private void Show()
    {
        if (Mark != null) Mark.Active = _isOn;
        if (!_isOn || Group == null) return;
        // Only one toggle of the group can be on.
        foreach (var other in Group.Toggles)
            if (other != this) other.IsOn = false;
    }
}
