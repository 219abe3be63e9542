namespace Stagix;

/// <summary>Fades a node and everything below it, and controls whether they accept input.</summary>
public sealed class Group : Stagelet
{
    public float Alpha { get; set; } = 1;

    /// <summary>Whether nodes below this one handle taps. If false, the taps are caught and ignored.</summary>
    public bool Interactable { get; set; } = true;

    /// <summary>Whether taps are caught. If false, they fall through to what is behind the node.</summary>
    public bool CatchesInput { get; set; } = true;
}
