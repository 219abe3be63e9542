using Varnolo.Core.Services;
using Varnolo.Match.Duels;
using Varnolo.Match.Engine;
using Varnolo.Online;

namespace Varnolo.Match.Online;

/// <summary>The line to the referee, and through him to the opponent.</summary>
internal interface INetworkAdaptor : IService
{
    /// <summary>This machine has lost the line; what is played meanwhile is sent when it is back.</summary>
    event Action? OnPlayerDisconnected;

    /// <summary>The opponent has left the match, or counts as gone.</summary>
    event Action? OnOpponentAborted;

    /// <summary>What the board shows never happened. <see cref="Replay"/> tells what did.</summary>
    event Action? OnCorrected;

    /// <summary>The line is back, and the referee leaves the running turn so many seconds.</summary>
    event Action<float>? OnResumed;

    /// <summary>The match to which the line belongs; null before the first one.</summary>
    DuelTerms? Terms { get; }

    /// <summary>The match about which the cloud has said nothing more. It counts for nobody.</summary>
    string? GivenUpMatch { get; }

    /// <summary>What the referee has not yet accepted of the player's moves; null when he has them all.</summary>
    UnsentMoves? Unsent { get; }

    /// <summary>Whether the player has won, if the referee accepts all that the board shows.</summary>
    bool HasWon { get; }

    /// <summary>Whether the line has been away for so long that the player should know.</summary>
    bool IsReconnecting { get; }

    /// <summary>The player's time is over, and the referee is about to say so. What is played now would come too late.</summary>
    bool IsTimingOut { get; }

    /// <summary>Takes part in a match from its beginning.</summary>
    /// <param name="startsAt">When the time of the first turn begins to run.</param>
    void Join(DuelTerms terms, string playerId, DateTime startsAt);

    DateTime StartsAt { get; }

    /// <summary>Sends a move that the board shows already; false for what is no player's move.</summary>
    bool SubmitRemoteMove(Move move);

    /// <summary>The next thing that somebody else did. It is taken once.</summary>
    Task<Move> WaitForRemoteMoveAsync(CancellationToken cancellation);

    /// <summary>The player gives the match up.</summary>
    void SubmitAbortMatch();

    /// <summary>Says that the time of the player's own turn is over.</summary>
    void ReportTimeOut();

    /// <summary>Says that the opponent has been silent since then. The referee decides whether that was long enough.</summary>
    void StartDisconnectTimeout(DateTime lastMoveTimestamp);

    /// <summary>So many seconds the referee leaves the running turn; null if he does not say, or it has gone on meanwhile.</summary>
    Task<float?> FindTimeLeft();

    /// <summary>Plays all that counts on a board on which nothing was played yet.</summary>
    void Replay(DuelBoard board);
}
