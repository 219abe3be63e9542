/*
 * Passes calls and events between the game and one MatchConnection, which Join replaces for each
 * new match. Before the first Join there is no connection, so the properties that read it give
 * null or false, and waiting for a move throws. The events belong to this object rather than to
 * the connection, so subscribers stay attached from one match to the next.
 */
using Varnolo.Core.Services;
using Varnolo.Match.Duels;
using Varnolo.Match.Engine;
using Varnolo.Online;
using Varnolo.Online.Cloud;

namespace Varnolo.Match.Online;

/// <summary>
/// Provides the connection to the current match, or to the last one. It outlives
/// the board, because it sends the last moves until the referee has received them.
/// </summary>
internal sealed partial class NetworkAdaptor(TimeProvider? clock = null) : BaseService(autoInitialize: false), INetworkAdaptor
{
    private static readonly TimeSpan NoticeDelay = TimeSpan.FromSeconds(2);

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;

    [Injected] private partial ICloud Cloud { get; }

    private MatchConnection? _connection;

    public event Action? OnPlayerDisconnected, OnOpponentAborted, OnCorrected;

    public event Action<float>? OnResumed;

    public DuelTerms? Terms => _connection?.Terms;

    public string? AbandonedMatchId => _connection is { IsAbandoned: true } connection ? connection.Terms.MatchId : null;

    /// <summary>
    /// Null unless moves await confirmation. The moves are copied into a new collection on each
    /// read.
    /// </summary>
    public UnsentMoves? Unsent
    {
        get
        {
            if (_connection is not { Client.HasUnconfirmedMoves: true } connection) return null;
            return new(connection.Terms.MatchId, Number: connection.Client.Next, [.. connection.Client.UnconfirmedMoves]);
        }
    }

    public bool HasWon => _connection is { Client.HasWon: true };

    /// <summary>
    /// Stays false for the first two seconds of a loss, so brief drops go unnoticed: if the
    /// connection is lost at 12:00:00, this turns true at 12:00:02.
    /// </summary>
    public bool IsReconnecting => _connection?.LostSince is { } since && _clock.GetUtcNow() - since >= NoticeDelay;

    /// <summary>
    /// Requires a working connection, so it can't be true together with IsReconnecting.
    /// </summary>
    public bool IsTimingOut => _connection is { LostSince: null, Client.IsTimingOut: true };

    public DateTime StartsAt { get; private set; }

    public void Join(DuelTerms terms, string playerId, DateTime startsAt)
    {
        StartsAt = startsAt;
        _connection?.Dispose();
        _connection = new(Cloud, terms, playerId, _clock);
        _connection.OnLost += () => OnPlayerDisconnected?.Invoke();
        _connection.OnResumed += secondsLeft => OnResumed?.Invoke(secondsLeft);
        _connection.OnOpponentLeft += () => OnOpponentAborted?.Invoke();
        _connection.Client.OnCorrect += () => OnCorrected?.Invoke();
        // Opened last, so an event raised during opening already finds its handlers.
        _connection.Open();
    }

    public bool SendMove(Move move) => _connection?.TrySubmit(move) == true;

    public async Task<Move> WaitForRemoteMoveAsync(CancellationToken cancellation)
    {
        if (_connection == null) throw new InvalidOperationException("[NetworkAdaptor] There is no match to wait for");
        // The connection is read once, so a Join during the wait doesn't move this call to the new
        // match.
        return await _connection.ReadNext(cancellation);
    }

    public void ReportLeaving() => _connection?.ReportLeaving();

    public void ReportTimeOut() => _connection?.ReportTimeOut();

    /// <summary>
    /// The time only goes to the log; the connection is told of the silence without it.
    /// </summary>
    public void ReportSilentOpponent(DateTime silentSince)
    {
        Log.Info($"[NetworkAdaptor] The opponent has been silent since {silentSince:HH:mm:ss}");
        _connection?.ReportSilentOpponent();
    }

    public async Task<float?> FindTimeLeft() => _connection is { } connection ? await connection.FindTimeLeft() : null;

    public void Replay(DuelBoard board) => _connection?.Replay(board);

    public override void Dispose()
    {
        _connection?.Dispose();
        base.Dispose();
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
