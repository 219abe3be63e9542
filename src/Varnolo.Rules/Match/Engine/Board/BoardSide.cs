namespace Varnolo.Match.Engine;

/// <summary>The halves of the board: the local player has pits 0 to 5 and store 6, the opponent pits 7 to 12 and store 13.</summary>
public static class BoardSide
{
    public const string PlayerSide = "PlayerSide";
    public const string OpponentSide = "OpponentSide";

    public static string Flip(string? side) => side == PlayerSide ? OpponentSide : PlayerSide;
}
