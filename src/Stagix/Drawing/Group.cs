namespace Stagix;

/// <summary>Fades a node and everything below it, and controls whether they accept input.</summary>
public sealed class Group : Stagelet
{
    public float Alpha { get; set; } = 1;

    /// <summary>If false, taps are caught but not handled by anything below.</summary>
    public bool Interactable { get; set; } = true;

    /// <summary>If false, taps fall through to what is behind.</summary>
    public bool CatchesInput { get; set; } = true;
}
