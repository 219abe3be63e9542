namespace Varnolo.Match.Engine;

/// <summary>The slots of one side of the board: six pits, and the store after them.</summary>
public readonly record struct SideSlots(int FirstPit)
{
    public int Store => FirstPit + BoardStateData.PitsPerSide;

    public SideSlots Opposite => new(BoardStateData.SlotsPerSide - FirstPit);

    /// <param name="side">One of <see cref="BoardSide"/>.</param>
    public static SideSlots Of(string side) => new(side == BoardSide.PlayerSide ? 0 : BoardStateData.SlotsPerSide);

    public bool HasPit(int slot) => slot >= FirstPit && slot < Store;
}
