namespace Stagix;

/// <summary>Fades a node with all below it, and decides whether they take input.</summary>
public sealed class Group : Stagelet
{
    public float Alpha { get; set; } = 1;

    /// <summary>When false, taps are caught but nobody below answers them.</summary>
    public bool Interactable { get; set; } = true;

    /// <summary>When false, taps fall through to what lies behind.</summary>
    public bool CatchesInput { get; set; } = true;
}
