using System.Threading.Channels;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Match.Duels;
using Varnolo.Match.Engine;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.Match.Online;

/// <summary>
/// Connects a <see cref="DuelClient"/> to the documents of its match. It outlives
/// the board, because it sends the last moves until the referee has received them.
/// </summary>
internal sealed partial class NetworkAdaptor(TimeProvider? clock = null) : BaseService(autoInitialize: false), INetworkAdaptor
{
    private static readonly TimeSpan RetryPause = TimeSpan.FromSeconds(1), NoticeDelay = TimeSpan.FromSeconds(2), CheckPause = TimeSpan.FromSeconds(2);

    /// <summary>How long to wait for the match's record to change after the referee has accepted a report.</summary>
    private static readonly TimeSpan RecordTimeout = TimeSpan.FromSeconds(5);

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;

    [Injected] private partial ICloud Cloud { get; }

    private MatchConnection? _matchConnection;

    public event Action? OnPlayerDisconnected, OnOpponentAborted, OnCorrected;

    public event Action<float>? OnResumed;

    public DuelTerms? Terms => _matchConnection?.Terms;

    public string? GivenUpMatch { get; private set; }

    public UnsentMoves? Unsent => _matchConnection is { Client: { HasUnconfirmedMoves: true } client, Terms: var terms }
        ? new(terms.MatchId, client.Next, [.. client.UnconfirmedMoves])
        : null;

    public bool HasWon => _matchConnection is { Client.HasWon: true };

    public bool IsReconnecting => _matchConnection?.LostSince is { } since && _clock.GetUtcNow() - since >= NoticeDelay;

    public bool IsTimingOut => _matchConnection is { LostSince: null, Client.IsTimingOut: true };

    public DateTime StartsAt { get; private set; }

    public void Join(DuelTerms terms, string playerId, DateTime startsAt)
    {
        StartsAt = startsAt;
        _matchConnection?.Dispose();
        _matchConnection = new(this, terms, playerId);
        _matchConnection.Open();
    }

    public bool SubmitRemoteMove(Move move)
    {
        if (_matchConnection is not { } matchConnection || DuelAction.Of(move, matchConnection.Player) is not { } action) return false;
        matchConnection.Client.MoveOwn(action);
        return true;
    }

    public async Task<Move> WaitForRemoteMoveAsync(CancellationToken cancellation) => _matchConnection is { } matchConnection
        ? matchConnection.ToMove(await matchConnection.ReceivedActions.Reader.ReadAsync(cancellation))
        : throw new InvalidOperationException("[NetworkAdaptor] There is no match to wait for");

    public void SubmitAbortMatch() => Report(DuelActionKind.Left, static matchConnection => matchConnection.Player);

    public void ReportTimeOut() => Report(DuelActionKind.TimedOut, static matchConnection => matchConnection.Player);

    public void StartDisconnectTimeout(DateTime lastMoveTimestamp)
    {
        Log.Info($"[NetworkAdaptor] The opponent has been silent since {lastMoveTimestamp:HH:mm:ss}");
        Report(DuelActionKind.Left, static matchConnection => matchConnection.Terms.GetOpponent(matchConnection.Player));
    }

    public async Task<float?> FindTimeLeft()
    {
        if (_matchConnection is not { Client: { Next: var next } client } matchConnection) return null;
        var secondsLeft = await RefereeClock.FindTimeLeft(Cloud, matchConnection.Terms, matchConnection.Player);
        return matchConnection == _matchConnection && client.Next == next && !client.HasUnconfirmedMoves ? secondsLeft : null;
    }

    public void Replay(DuelBoard board) => _matchConnection?.Replay(board);

    public override void Dispose()
    {
        _matchConnection?.Dispose();
        base.Dispose();
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    private void Report(DuelActionKind kind, Func<MatchConnection, string> player)
    {
        if (_matchConnection is { } matchConnection) matchConnection.Client.Report(new() { Kind = kind, Player = player(matchConnection) });
    }

    /// <summary>This player's connection to one match. It stays open until the next match, so that the last moves can still be sent and received.</summary>
    private sealed class MatchConnection(NetworkAdaptor adaptor, DuelTerms terms, string player) : IDisposable
    {
        private readonly MatchParameters _parameters = terms.CreateParameters(player);
        private readonly CancellationTokenSource _closed = new();
        private IDisposable? _listening;
        private bool _isReconnecting;

        /// <summary>
        /// The number of the action that the match is waiting for, and since when. If the referee doesn't decide in time, the match is abandoned.
        /// </summary>
        private (int Next, DateTimeOffset Since) _stalled;

        public DuelTerms Terms => terms;
        public string Player => player;
        public DuelClient Client { get; } = new(terms, player);
        public Channel<DuelAction> ReceivedActions { get; private set; } = Channel.CreateUnbounded<DuelAction>();
        public DateTimeOffset? LostSince { get; private set; }

        private IDocumentStore Documents => adaptor.Cloud.Documents;

        public void Open()
        {
            Client.OnSend += (number, action) => Send(number, action).LogFailure("[NetworkAdaptor] Could not send a move");
            Client.OnShow += Show;
            Client.OnCorrect += () => adaptor.OnCorrected?.Invoke();
            _listening = Documents.ListenAll(
                DuelDocument.Record(terms.MatchId),
                Read,
                failure => Log.Warning($"[NetworkAdaptor] Could not listen for changes to match {terms.MatchId}: {failure.Message}"));
            Watch().LogFailure("[NetworkAdaptor] Could not monitor the connection");
        }

        public void Dispose()
        {
            _closed.Cancel();
            _listening?.Dispose();
        }

        public void Replay(DuelBoard board)
        {
            // Discard the waiting actions, because the replayed board already includes them.
            ReceivedActions = Channel.CreateUnbounded<DuelAction>();
            Client.Replay(board);
        }

        public Move ToMove(DuelAction action) => action.Kind == DuelActionKind.TimedOut
            ? new(MoveType.TurnTimedOut, new TimedOutMoveData { PlayerId = action.Player })
            : action.ToMove(_parameters) ?? throw new InvalidOperationException($"[NetworkAdaptor] The referee accepted an invalid action: {action}");

        private void Read(IReadOnlyList<CloudDocument> entries)
        {
            foreach (var entry in entries)
                if (DuelDocument.TryReadAction(entry, out var number, out var action)) Client.OnAction(number, action);
            if (!Client.HadTurn && Client.Replay().HasEnded) SkipIfVoid().LogCloudFailure("[NetworkAdaptor] Could not check whether the duel is void");
        }

        /// <summary>
        /// Skips the rest of a duel that the referee has cancelled, so that the player doesn't have to watch it to the end.
        /// </summary>
        private async Task SkipIfVoid()
        {
            if (DuelDocument.ReadResult(await Documents.Read(DuelDocument.Of(terms.MatchId), _closed.Token)) is not { IsVoid: true }) return;
            while (ReceivedActions.Reader.TryRead(out _)) { }
            adaptor.GivenUpMatch = terms.MatchId;
            Show(new() { Kind = DuelActionKind.Left, Player = terms.GetOpponent(player) });
        }

        private void Show(DuelAction action)
        {
            ReceivedActions.Writer.TryWrite(action);
            if (action.Kind == DuelActionKind.Left && action.Player != player) adaptor.OnOpponentAborted?.Invoke();
        }

        private async Task Send(int number, DuelAction action)
        {
            try
            {
                await Documents.Write([DuelDocument.Submit(terms.MatchId, player, number, action)], _closed.Token);
                LostSince = null;
                if (!IsReport(action)) return;
                // If the match doesn't continue, read it again. The referee's update may have been lost, or the referee may have ignored the report.
                await Task.Delay(RecordTimeout, adaptor._clock, _closed.Token);
                if (Client.Next > number) return;
                await CatchUp();
                if (!Client.HasUnconfirmedMoves) Client.OnRefused(number);
            }
            catch (CloudException exception) when (exception.Code == CloudError.Unavailable)
            {
                OnConnectionLost();
            }
            catch (CloudException exception)
            {
                Log.Info($"[NetworkAdaptor] The referee rejected action {number}, {action}: {exception.Message}");
                Client.OnRefused(number);
                if (IsReport(action)) await CatchUp();
            }
            catch (OperationCanceledException) { }
        }

        /// <summary>Whether the action is a claim that only the referee can confirm, so the player has to wait for an answer.</summary>
        private bool IsReport(DuelAction action) => action.Kind == DuelActionKind.TimedOut || action.Kind == DuelActionKind.Left && action.Player != player;

        /// <summary>
        /// Reads the match again when the referee hasn't confirmed a reported timeout or absence.
        /// The referee may have a move that never arrived here, or the match may no longer exist.
        /// </summary>
        private async Task CatchUp()
        {
            try
            {
                var match = await Documents.Read(DuelDocument.Of(terms.MatchId), _closed.Token);
                if (match.Exists) Read(await Documents.Find(new(DuelDocument.Record(terms.MatchId)), _closed.Token));
                if (Client.Replay().HasEnded) return;
                var now = adaptor._clock.GetUtcNow();
                if (_stalled.Next != Client.Next || _stalled.Since == default) _stalled = (Client.Next, now);
                var result = DuelDocument.ReadResult(match);
                if (result == null && now - _stalled.Since < RefereeClock.DecisionTimeout) return;
                if (result is not { IsVoid: false }) adaptor.GivenUpMatch = terms.MatchId;
                var opponent = terms.GetOpponent(player);
                Show(new() { Kind = DuelActionKind.Left, Player = result?.Winner == opponent ? player : opponent });
                if (result == null) await RefereeClock.LeaveUndecided(adaptor.Cloud, terms, player);
            }
            catch (Exception exception) when (exception is CloudException or FormatException)
            {
                Log.Warning($"[NetworkAdaptor] Could not read match {terms.MatchId}: {exception.Message}");
            }
        }

        private void OnConnectionLost()
        {
            if (LostSince == null)
            {
                LostSince = adaptor._clock.GetUtcNow();
                adaptor.OnPlayerDisconnected?.Invoke();
            }
            if (!_isReconnecting) Reconnect().LogFailure("[NetworkAdaptor] Could not restore the connection");
        }

        /// <summary>Waits until the cloud responds, and then resends everything that may have been lost.</summary>
        private async Task Reconnect()
        {
            _isReconnecting = true;
            while (!_closed.IsCancellationRequested)
            {
                await Task.Delay(RetryPause, adaptor._clock);
                if (await adaptor.Cloud.Check() == CloudStatus.Available) break;
            }
            _isReconnecting = false;
            LostSince = null;
            // The referee restarts the clock for the current turn, so the match no longer counts as stalled.
            _stalled = default;
            if (_closed.IsCancellationRequested) return;
            Client.OnReconnected();
            // The moves made in the meantime have already been sent, so the referee takes them into account.
            if (await RefereeClock.FindTimeLeft(adaptor.Cloud, terms, player) is { } secondsLeft && !_closed.IsCancellationRequested)
                adaptor.OnResumed?.Invoke(secondsLeft);
        }

        /// <summary>
        /// Checks the connection regularly, so that a player who is only waiting for the opponent also learns that it is down.
        /// </summary>
        private async Task Watch()
        {
            while (!_closed.IsCancellationRequested)
            {
                await Task.Delay(CheckPause, adaptor._clock);
                if (!_closed.IsCancellationRequested && LostSince == null && await adaptor.Cloud.Check() != CloudStatus.Available) OnConnectionLost();
            }
        }
    }
}
