/*
 * Runs a NetworkInterface against an in-memory document store and checks which requests it
 * repeats, in what order its writes arrive and which failures reach the caller. A test first sets
 * Match, Failure and Failures on the store, because the store reads them when a request comes in,
 * and then calls the interface. Afterwards Written shows which writes got through. xUnit creates a
 * new instance for each test case, so neither the store nor the interface carries state over.
 */
using Stagix;
using Varnolo.Match.Older;
using Varnolo.Match.Older.Sync;
using Varnolo.Match.Online;
using Varnolo.Online.Cloud;

namespace Varnolo.Tests.Match.Older;

/// <summary>Tests the older board's connection to a cloud.</summary>
public sealed class NetworkInterfaceTests
{
    private static readonly BoardStatePlayerSlots Side = BoardStatePlayerSlots.Of([4, 4, 4, 4, 4, 4], 0, "Pebble");

    private readonly BoardState _board = new("Ada", Side, Side, 0);
    private readonly Store _store = new();
    private readonly NetworkInterface<BoardMove> _network;

    public NetworkInterfaceTests() => _network = new(_store, BoardMove.TryParse) { RetryPause = TimeSpan.FromMilliseconds(50) };

    [Theory]
    [InlineData("Bo", false)]
    [InlineData("Ada", true)]
    public void An_opponent_who_leaves_after_winning_does_not_forfeit(string winner, bool isForfeit)
    {
        // Ada is the local player and Bo has left. His absence is a forfeit only while he hasn't
        // won.
        _store.Match = new Dictionary<string, object?>
        {
            ["player1"] = "Ada", ["player2"] = "Bo", ["player2Present"] = false, ["winner"] = winner,
        };
        var hasReportedAbort = false;
        // The store calls back while Listen is still running, so the flag can be checked without
        // waiting.
        _network.SubscribeToOpponentAbort("One", "Ada", () => hasReportedAbort = true);
        Assert.Equal(isForfeit, hasReportedAbort);
    }

    [Fact]
    public async Task Moves_stay_in_order_when_one_is_resent()
    {
        _store.Failures = 1;
        BoardState[] boards = [_board, _board with { StateUpdateCounter = 1 }];
        // Both sends start before the first has succeeded, so the second could overtake the first
        // while that one waits to be repeated.
        await Task.WhenAll(boards.Select(Send));
        Assert.Equal(boards.Select(static board => board.GetHash()), _store.Written);
    }

    [Theory]
    [InlineData("Ada", false)]
    [InlineData("Bo", true)]
    public async Task Sending_a_move_after_the_match_has_ended_fails_only_for_the_loser(string winner, bool hasFailed)
    {
        _store.Match = new Dictionary<string, object?> { ["winner"] = winner };
        // A refusal instead of the default outage. Ada sends the move: if she has won, the refusal
        // is swallowed, otherwise it reaches her as an exception.
        _store.Failure = CloudError.FailedPrecondition;
        _store.Failures = 1;
        var failure = await Record.ExceptionAsync(() => Send(_board));
        Assert.Equal(hasFailed, failure is CloudException);
    }

    [Fact]
    public async Task Looking_up_a_move_is_retried_until_the_cloud_responds()
    {
        _store.Failures = 1;
        // Match stays null, so there is no move to find once the cloud responds. ThrowsAsync wants
        // exactly this type, so an outage passed on to the caller would fail the test.
        await Assert.ThrowsAsync<MoveNotMadeException>(() => _network.GetMoveDirectAsync("One", _board.GetHash(), TimeSpan.FromSeconds(10)));
    }

    [Theory]
    [InlineData("join", "One")]
    [InlineData("leave", "One")]
    [InlineData("clean up", "Ada")]
    public async Task Joining_and_leaving_are_retried_after_an_outage(string request, string expectedDocument)
    {
        _store.Match = new Dictionary<string, object?> { ["Match"] = new Dictionary<string, object?> { ["id"] = "One", ["opponentId"] = "Bo" } };
        _store.Failures = 1;
        await (request switch
        {
            "join" => _network.ConnectToMatch("One", "Ada"),
            "leave" => _network.AbortMatch("One", "Ada"),
            _ => _network.CleanUpPlayerMatch("One", "Ada"),
        });
        // One entry shows that the request got through after the failure and was not written
        // twice.
        Assert.Equal([expectedDocument], _store.Written);
    }

    private Task Send(BoardState board) => _network.SyncState("One", new StateDiff<BoardState, BoardMove>(board, board, new("Ada", 0)));

    private sealed class Store : DocumentStore
    {
        public IReadOnlyDictionary<string, object?>? Match { get; set; }
        public CloudError Failure { get; set; } = CloudError.Unavailable;
        /// <summary>
        /// Requests still to fail. With 1, the first read or write throws, and the next finds 0 and
        /// succeeds. Values below zero also mean success.
        /// </summary>
        public int Failures { get; set; }
        public List<string?> Written { get; } = [];

        public override IDisposable Listen(CloudPath path, Action<CloudDocument> onChange, Action<CloudException>? onFailure = null)
        {
            onChange(new(path, Match, 1));
            return new Subscription(static () => { });
        }

        protected internal override Task<bool> TryWrite(
            IReadOnlyList<(CloudPath Path, long Version)> reads, IReadOnlyList<DocumentWrite> writes, CancellationToken cancellation)
        {
            if (Failures-- > 0) throw new CloudException(Failure, "The write failed");
            // Records only the first document of a batch, and only after the failure check, so
            // failed attempts leave no trace.
            Written.Add(writes[0].Path.Name);
            return Task.FromResult(true);
        }

        public override Task<CloudDocument> Read(CloudPath path, CancellationToken cancellation = default) =>
            Failures-- > 0 ? throw new CloudException(Failure, "The read failed") : Task.FromResult(new CloudDocument(path, Match, 1));

        public override Task<IReadOnlyList<CloudDocument>> Find(DocumentQuery query, CancellationToken cancellation = default) => throw new NotSupportedException();
        public override Task<int> Count(DocumentQuery query, CancellationToken cancellation = default) => throw new NotSupportedException();
        public override IDisposable ListenAll(CloudPath collection, Action<IReadOnlyList<CloudDocument>> onChange, Action<CloudException>? onFailure = null) =>
            throw new NotSupportedException();
    }
}
