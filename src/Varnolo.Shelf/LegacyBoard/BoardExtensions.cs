using Varnolo.Match.Session.Games;

namespace Varnolo.LegacyBoard;

/// <summary>Members of <see cref="Board"/> that the game doesn't use.</summary>
internal static class BoardExtensions
{
    /// <summary>The opponent: a bot, or a player on another machine.</summary>
    public static IPlayer? GetPseudoControlledPlayer(this Board board) => Array.Find(board.Flow.Players, static player => !player.IsPlayerControlled);
}
