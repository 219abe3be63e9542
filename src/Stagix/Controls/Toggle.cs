namespace Stagix;

/// <summary>Of the toggles in a group, at most one is on.</summary>
public sealed class ToggleGroup
{
    internal List<Toggle> Toggles { get; } = [];

    /// <summary>Whether a tap may switch the last one off.</summary>
    public bool AllowsNone { get; init; }
}

/// <summary>Something that is on or off, and shows it with a node. A button beside it on the same node adds the feel.</summary>
public sealed class Toggle : Stagelet, IPointerClick
{
    private bool _isOn;

    public Action<bool>? Changed { get; set; }

    /// <summary>Visible while the toggle is on.</summary>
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
        if (!IsOn || Group is not { AllowsNone: false }) IsOn = !IsOn;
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
        foreach (var other in Group.Toggles)
            if (other != this) other.IsOn = false;
    }
}
