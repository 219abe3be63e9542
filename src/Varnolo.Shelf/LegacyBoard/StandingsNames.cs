using Varnolo.LegacyBoard.Flow;

namespace Varnolo.LegacyBoard;

internal static class StandingsNames
{
    /// <summary>Whether the game would be over if the player's number of won rounds were incremented.</summary>
    public static bool IsGameOverIfIncremented(this Standings standings, Player player) => standings.WinsGameWithRound(player);
}
