namespace Varnolo.Debug.Match;

/// <summary>The pits of each side as they are on the screen, from left to right. The opponent's are above the player's.</summary>
internal static class BoardRows
{
    public static readonly int[] OpponentPits = [12, 11, 10, 9, 8, 7], PlayerPits = [0, 1, 2, 3, 4, 5];
}
