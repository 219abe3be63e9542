using System.Threading.Channels;
using Varnolo.Core.Timing;
using Varnolo.Match.Duels;
using Varnolo.Match.Engine;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.Match.Online;

/// <summary>
/// Connects a <see cref="DuelClient"/> to the documents of its match. It stays open until the next match,
/// so that the last moves can still be sent and received.
/// </summary>
internal sealed class MatchConnection(ICloud cloud, DuelTerms terms, string player, TimeProvider clock) : IDisposable
{
    private static readonly TimeSpan RetryPause = TimeSpan.FromSeconds(1), CheckPause = TimeSpan.FromSeconds(2);

    /// <summary>How long to wait for the match's record to change after the referee has accepted a report.</summary>
    private static readonly TimeSpan RecordTimeout = TimeSpan.FromSeconds(5);

    private readonly MatchParameters _parameters = terms.CreateParameters(player);
    private readonly CancellationTokenSource _closed = new();
    private IDisposable? _listening;
    private bool _isReconnecting;

    /// <summary>The actions that the board has yet to show.</summary>
    private Channel<DuelAction> _receivedActions = Channel.CreateUnbounded<DuelAction>();

    /// <summary>
    /// Since when the referee has owed a decision on a report, or null while the match makes progress. If it doesn't decide in time, the match is abandoned.
    /// </summary>
    private DateTimeOffset? _undecidedSince;

    /// <summary>What has become of an action that was sent to the referee.</summary>
    private enum Delivery { Accepted, Rejected, Lost }

    /// <summary>Raised when the cloud no longer responds.</summary>
    public event Action? OnLost;

    /// <summary>Raised when the connection is back, with the number of seconds that the referee allows for the current turn.</summary>
    public event Action<float>? OnResumed;

    /// <summary>Raised when the opponent has left the match or counts as gone.</summary>
    public event Action? OnOpponentLeft;

    public DuelTerms Terms => terms;

    public DuelClient Client { get; } = new(terms, player);

    /// <summary>Since when the cloud hasn't responded, or null while it does.</summary>
    public DateTimeOffset? LostSince { get; private set; }

    /// <summary>Whether the match has ended without a result, because the referee cancelled it or stopped responding.</summary>
    public bool IsAbandoned { get; private set; }

    private string Opponent => terms.GetOpponent(player);

    private IDocumentStore Documents => cloud.Documents;

    public void Open()
    {
        Client.OnSend += (number, action) => Send(number, action).LogFailure("[NetworkAdaptor] Could not send a move");
        Client.OnShow += Show;
        _listening = Documents.ListenAll(
            DuelDocument.GetRecordPath(terms.MatchId),
            Read,
            failure => Log.Warning($"[NetworkAdaptor] Could not listen for changes to match {terms.MatchId}: {failure.Message}"));
        Watch().LogFailure("[NetworkAdaptor] Could not monitor the connection");
    }

    public void Dispose()
    {
        _closed.Cancel();
        _listening?.Dispose();
    }

    /// <summary>Sends a move that the board already shows. Returns false if it isn't a player's move.</summary>
    public bool TrySubmit(Move move)
    {
        if (DuelAction.Of(move, player) is not { } action) return false;
        Client.MoveOwn(action);
        return true;
    }

    public void ReportTimeOut() => Client.Report(new() { Kind = DuelActionKind.TimedOut, Player = player });

    public void ReportLeaving() => Client.Report(new() { Kind = DuelActionKind.Left, Player = player });

    public void ReportSilentOpponent() => Client.Report(new() { Kind = DuelActionKind.Left, Player = Opponent });

    /// <summary>Waits for the next action that the board has to show.</summary>
    public async Task<Move> ReadNext(CancellationToken cancellation)
    {
        var action = await _receivedActions.Reader.ReadAsync(cancellation);
        if (action.Kind == DuelActionKind.TimedOut) return new(MoveType.TurnTimedOut, new TimedOutMoveData { PlayerId = action.Player });
        return action.ToMove(_parameters) ?? throw new InvalidOperationException($"[NetworkAdaptor] The referee accepted an invalid action: {action}");
    }

    /// <summary>Plays all accepted actions on a board that has no moves yet.</summary>
    public void Replay(DuelBoard board)
    {
        // Discard the waiting actions, because the replayed board already includes them.
        _receivedActions = Channel.CreateUnbounded<DuelAction>();
        Client.Replay(board);
    }

    /// <summary>Returns how many seconds the referee allows for the current turn, or null if it doesn't say or the match has moved on since.</summary>
    public async Task<float?> FindTimeLeft()
    {
        var nextBefore = Client.Next;
        var secondsLeft = await RefereeClock.FindTimeLeft(cloud, terms, player);
        var isSameTurn = Client.Next == nextBefore && !Client.HasUnconfirmedMoves && !_closed.IsCancellationRequested;
        return isSameTurn ? secondsLeft : null;
    }

    /// <summary>Whether the action is a claim that only the referee can confirm, so the player has to wait for an answer.</summary>
    private bool IsReport(DuelAction action) => action.Kind switch
    {
        DuelActionKind.TimedOut => true,
        DuelActionKind.Left => action.Player != player,
        _ => false,
    };

    private async Task Send(int number, DuelAction action)
    {
        try
        {
            switch (await Deliver(number, action))
            {
                case Delivery.Accepted:
                    LostSince = null;
                    if (IsReport(action)) await AwaitDecision(number);
                    break;
                case Delivery.Rejected:
                    Client.OnRefused(number);
                    if (IsReport(action)) await CatchUp();
                    break;
                case Delivery.Lost:
                    OnConnectionLost();
                    break;
            }
        }
        catch (OperationCanceledException)
        {
            // The connection was closed, because the next match has begun.
        }
    }

    private async Task<Delivery> Deliver(int number, DuelAction action)
    {
        try
        {
            await Documents.Write([DuelDocument.CreateActionWrite(terms.MatchId, player, number, action)], _closed.Token);
            return Delivery.Accepted;
        }
        catch (CloudException exception) when (exception.Code == CloudError.Unavailable)
        {
            return Delivery.Lost;
        }
        catch (CloudException exception)
        {
            Log.Info($"[NetworkAdaptor] The referee rejected action {number}, {action}: {exception.Message}");
            return Delivery.Rejected;
        }
    }

    /// <summary>
    /// Waits until the match continues after a report. If it doesn't, reads it again: the referee's update may have been lost, or the referee may have ignored
    /// the report.
    /// </summary>
    /// <param name="number">The position that the report should get in the match's record.</param>
    private async Task AwaitDecision(int number)
    {
        await Task.Delay(RecordTimeout, clock, _closed.Token);
        var isDecided = Client.Next > number;
        if (isDecided) return;
        await CatchUp();
        // Give up the report. If the player has moved since, the number now belongs to their move, which still counts.
        var hasMovedSince = Client.HasUnconfirmedMoves;
        if (!hasMovedSince) Client.OnRefused(number);
    }

    /// <summary>
    /// Reads the match again when the referee hasn't confirmed a reported timeout or absence. The referee may
    /// have a move that never arrived here, it may have ended the match, or the match may no longer exist.
    /// </summary>
    private async Task CatchUp()
    {
        try
        {
            var match = await Documents.Read(DuelDocument.GetPath(terms.MatchId), _closed.Token);
            if (match.Exists) Read(await Documents.Find(new(DuelDocument.GetRecordPath(terms.MatchId)), _closed.Token));
            if (Client.Replay().HasEnded) return;
            switch (DuelDocument.ReadResult(match))
            {
                case null:
                    await AbandonIfOverdue();
                    break;
                case { IsVoid: true }:
                    Abandon();
                    break;
                case { } result:
                    // No move has ended the match, so the loser must have left.
                    var loser = result.Winner == Opponent ? player : Opponent;
                    ShowLeaving(loser);
                    break;
            }
        }
        catch (Exception exception) when (exception is CloudException or FormatException)
        {
            Log.Warning($"[NetworkAdaptor] Could not read match {terms.MatchId}: {exception.Message}");
        }
    }

    /// <summary>Gives up the match if the referee should have decided it long ago.</summary>
    private async Task AbandonIfOverdue()
    {
        _undecidedSince ??= clock.GetUtcNow();
        var isOverdue = clock.GetUtcNow() - _undecidedSince >= RefereeClock.GetDecisionTimeout(terms);
        if (!isOverdue) return;
        Abandon();
        await RefereeClock.LeaveUndecided(cloud, terms, player);
    }

    /// <summary>Passes accepted actions on to the client, which ignores those that it already knows.</summary>
    private void Read(IReadOnlyList<CloudDocument> entries)
    {
        var nextBefore = Client.Next;
        foreach (var entry in entries)
            if (DuelDocument.TryReadAction(entry, out var number, out var action)) Client.OnAction(number, action);
        var hasProgressed = Client.Next > nextBefore;
        if (hasProgressed) _undecidedSince = null;
        // The referee cancels a duel that is won before the loser ever had a turn.
        if (!Client.HadTurn && Client.Replay().HasEnded) SkipIfVoid().LogCloudFailure("[NetworkAdaptor] Could not check whether the duel is void");
    }

    /// <summary>
    /// Skips the rest of a duel that the referee has cancelled, so that the player doesn't have to watch it to the end.
    /// </summary>
    private async Task SkipIfVoid()
    {
        if (DuelDocument.ReadResult(await Documents.Read(DuelDocument.GetPath(terms.MatchId), _closed.Token)) is not { IsVoid: true }) return;
        DiscardReceivedActions();
        Abandon();
    }

    private void DiscardReceivedActions()
    {
        while (_receivedActions.Reader.TryRead(out _)) { }
    }

    /// <summary>Ends the match without a result. On the board, the opponent leaves.</summary>
    private void Abandon()
    {
        IsAbandoned = true;
        ShowLeaving(Opponent);
    }

    /// <summary>Ends the match on the board by showing that a player has left.</summary>
    private void ShowLeaving(string leaver) => Show(new() { Kind = DuelActionKind.Left, Player = leaver });

    private void Show(DuelAction action)
    {
        _receivedActions.Writer.TryWrite(action);
        if (action.Kind == DuelActionKind.Left && action.Player != player) OnOpponentLeft?.Invoke();
    }

    private void OnConnectionLost()
    {
        if (LostSince == null)
        {
            LostSince = clock.GetUtcNow();
            OnLost?.Invoke();
        }
        if (!_isReconnecting) Reconnect().LogFailure("[NetworkAdaptor] Could not restore the connection");
    }

    /// <summary>Waits until the cloud responds, and then resends everything that may have been lost.</summary>
    private async Task Reconnect()
    {
        _isReconnecting = true;
        while (!_closed.IsCancellationRequested)
        {
            await Task.Delay(RetryPause, clock);
            if (await cloud.Check() == CloudStatus.Available) break;
        }
        _isReconnecting = false;
        LostSince = null;
        // The referee restarts the clock for the current turn, so it also gets more time to decide.
        _undecidedSince = null;
        if (_closed.IsCancellationRequested) return;
        Client.OnReconnected();
        // The moves made in the meantime have already been sent, so the referee takes them into account.
        var secondsLeft = await RefereeClock.FindTimeLeft(cloud, terms, player);
        if (secondsLeft != null && !_closed.IsCancellationRequested) OnResumed?.Invoke(secondsLeft.Value);
    }

    /// <summary>
    /// Checks the connection regularly, so that a player who is only waiting for the opponent also learns that it is down.
    /// </summary>
    private async Task Watch()
    {
        while (!_closed.IsCancellationRequested)
        {
            await Task.Delay(CheckPause, clock);
            if (_closed.IsCancellationRequested || LostSince != null) continue;
            if (await cloud.Check() != CloudStatus.Available) OnConnectionLost();
        }
    }
}
