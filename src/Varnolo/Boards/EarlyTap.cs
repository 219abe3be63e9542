namespace Varnolo.Boards;

/// <summary>A tap on one of the player's pits before their turn. The pit is marked until the turn begins and the tap is played.</summary>
internal sealed class EarlyTap(BoardSkin board)
{
    private int? _pit;

    public bool IsOn(int pit) => _pit == pit;

    /// <summary>Marks a pit, which replaces an earlier tap on another one.</summary>
    public void Set(int pit)
    {
        Clear();
        _pit = pit;
        board.GetSlotAgent(pit).ShowEarlyTap();
    }

    public void Clear()
    {
        if (_pit is { } pit) board.GetSlotAgent(pit).HideEarlyTap();
        _pit = null;
    }

    /// <summary>Clears the tap and returns its pit, or null if there is no tap.</summary>
    public int? Take()
    {
        var pit = _pit;
        Clear();
        return pit;
    }
}
