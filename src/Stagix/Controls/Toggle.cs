namespace Stagix;

/// <summary>Of the toggles in a group, at most one is on.</summary>
public sealed class ToggleGroup
{
    internal List<Toggle> Toggles { get; } = [];

    /// <summary>Whether a tap may switch the last one off.</summary>
    public bool AllowsNone { get; init; }
}

/// <summary>Something that is on or off, and shows it with a node.</summary>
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
            if (Mark != null) Mark.Active = value;
            if (value && Group != null)
                foreach (var other in Group.Toggles)
                    if (other != this) other.IsOn = false;
            Changed?.Invoke(value);
        }
    }

    public void OnPointerClick(Pointer pointer)
    {
        if (!IsOn || Group is not { AllowsNone: false }) IsOn = !IsOn;
    }

    protected override void Awake()
    {
        if (Mark != null) Mark.Active = _isOn;
    }

    protected override void OnEnable() => Group?.Toggles.Add(this);

    protected override void OnDisable() => Group?.Toggles.Remove(this);
}
