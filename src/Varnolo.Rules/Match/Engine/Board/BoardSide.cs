namespace Varnolo.Match.Engine;

/// <summary>Whose half of the board: the local player's pits 0 to 5 with store 6, or the opponent's 7 to 12 with store 13.</summary>
public static class BoardSide
{
    public const string PlayerSide = "PlayerSide";
    public const string OpponentSide = "OpponentSide";

    public static string Flip(string? side) => side == PlayerSide ? OpponentSide : PlayerSide;
}
