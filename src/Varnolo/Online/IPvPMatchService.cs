using Varnolo.Core.Services;

namespace Varnolo.Online;

/// <summary>Transmits the moves of a match between two machines.</summary>
public interface IPvPMatchService : IService
{
    /// <summary>Whether the running match has been disconnected for so long that the player should be told.</summary>
    bool IsReconnecting { get; }

    /// <summary>The seconds until an opponent who isn't moving is considered gone. Null while they are playing.</summary>
    float? SecondsUntilOpponentIsGone { get; }

    /// <summary>Whether the player loses if they let this turn's time run out as well.</summary>
    bool IsLastChance { get; }

    /// <summary>The player's moves that the referee hasn't accepted yet. Null if there are none.</summary>
    UnsentMoves? Unsent { get; }

    /// <summary>Whether the player's last move has won the match. True even before the referee receives the move or the animation ends.</summary>
    bool HasWon { get; }

    /// <summary>The ID of a match that ended without a result, because the referee cancelled it or stopped responding. It counts for neither player.</summary>
    string? AbandonedMatchId { get; }

    /// <summary>Joins the match that has just started, if it is played online.</summary>
    void StartMatch();
}
