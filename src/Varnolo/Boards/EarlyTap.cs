namespace Varnolo.Boards;

/// <summary>A tap on one of the player's pits before their turn. The pit is marked until the turn begins and the tap is played.</summary>
internal sealed class EarlyTap(BoardSkin board)
{
    private int? _pit;

    /// <summary>Marks a pit, which replaces an earlier tap on another one.</summary>
    public void Set(int pit)
    {
        Clear();
        _pit = pit;
        board.GetSlotAgent(pit).ShowEarlyTap();
    }

    /// <summary>Marks a pit or, if it's already marked, clears the tap.</summary>
    public void Toggle(int pit)
    {
        if (_pit == pit) Clear();
        else Set(pit);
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
