namespace Varnolo.Match.Engine;

/// <summary>
/// Renumbers the slots for the other player. Each player sees their own pits as 0 to 5, so the first player's slot 0 is slot 7 for the second one, and the
/// other way round.
/// </summary>
public static class Seat
{
    private const int Half = BoardStateData.SlotCount / 2;

    public static int Rotate(int slot) => (slot + Half) % BoardStateData.SlotCount;

    public static int[] Rotate(int[] slots) => [.. slots[Half..], .. slots[..Half]];
}
