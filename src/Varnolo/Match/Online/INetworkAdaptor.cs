using Varnolo.Core.Services;
using Varnolo.Match.Duels;
using Varnolo.Match.Engine;
using Varnolo.Online;

namespace Varnolo.Match.Online;

/// <summary>The connection to the referee, and through it to the opponent.</summary>
internal interface INetworkAdaptor : IService
{
    /// <summary>Raised when this machine loses the connection. Moves made in the meantime are sent when it is back.</summary>
    event Action? OnPlayerDisconnected;

    /// <summary>Raised when the opponent has left the match or counts as gone.</summary>
    event Action? OnOpponentAborted;

    /// <summary>
    /// Raised when the board shows moves that don't count, because the referee didn't accept them. <see cref="Replay"/> provides the accepted ones.
    /// </summary>
    event Action? OnCorrected;

    /// <summary>Raised when the connection is back, with the number of seconds that the referee allows for the current turn.</summary>
    event Action<float>? OnResumed;

    /// <summary>The terms of the match that the connection belongs to, or null before the first match.</summary>
    DuelTerms? Terms { get; }

    /// <summary>
    /// The ID of a match that ended without a result, because the referee cancelled it or stopped responding. It counts for neither player.
    /// </summary>
    string? AbandonedMatchId { get; }

    /// <summary>The player's moves that the referee has not accepted yet, or null if there are none.</summary>
    UnsentMoves? Unsent { get; }

    /// <summary>Whether the player has won, provided that the referee accepts all moves that the board shows.</summary>
    bool HasWon { get; }

    /// <summary>Whether the connection has been down long enough for the player to be told.</summary>
    bool IsReconnecting { get; }

    /// <summary>Whether the player's time is up and the referee is about to confirm that. Moves made now would be too late.</summary>
    bool IsTimingOut { get; }

    /// <summary>Joins a match from its start.</summary>
    /// <param name="startsAt">When the first turn's clock starts.</param>
    void Join(DuelTerms terms, string playerId, DateTime startsAt);

    /// <summary>When the first turn's clock starts.</summary>
    DateTime StartsAt { get; }

    /// <summary>Sends one of the player's own moves, which the board already shows. Returns false if it isn't a player's move or there is no match.</summary>
    bool SendMove(Move move);

    /// <summary>Waits for the next action of the opponent or the referee. Each action is returned once.</summary>
    Task<Move> WaitForRemoteMoveAsync(CancellationToken cancellation);

    /// <summary>Reports that the player has given up the match.</summary>
    void ReportLeaving();

    /// <summary>Reports that the player's own turn has timed out.</summary>
    void ReportTimeOut();

    /// <summary>Reports an opponent who has stopped responding. The referee decides whether they have been silent for long enough.</summary>
    void ReportSilentOpponent(DateTime silentSince);

    /// <summary>
    /// Returns how many seconds the referee allows for the current turn.
    /// Null if it doesn't say, or if the match has moved on in the meantime.
    /// </summary>
    Task<float?> FindTimeLeft();

    /// <summary>Plays all accepted actions on a board that has no moves yet.</summary>
    void Replay(DuelBoard board);
}
