/*
 * Checks how the cloud holds back accounts that ask for, or leave unread, too much data. Tests
 * report usage to `_limits` and then see whom it blocks or disconnects, or how `_memory` and
 * `_queues` order and cancel waiting requests. Waiting is done by holding a returned turn: as long
 * as it isn't disposed, its place stays taken, so the order of Dispose calls decides who goes
 * next. Some results depend on short real delays.
 */
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Remote;
using Varnolo.Server;

namespace Varnolo.Tests.Online;

public sealed class LimitsTests
{
    private readonly Limits _limits = new();
    private readonly RequestMemory _memory;
    private readonly RequestQueues _queues;

    /// <summary>
    /// Both helpers get the same Limits, so usage a test counts there can change whom they let in.
    /// xUnit creates a new instance for each test, so no usage carries over.
    /// </summary>
    public LimitsTests()
    {
        _memory = new(_limits);
        _queues = new(_limits);
    }

    private static CancellationToken Stop => TestContext.Current.CancellationToken;

    [Fact]
    public async Task Players_who_download_too_much_data_are_temporarily_blocked()
    {
        // This first call must pass, which shows that the refusal below comes from the 5 ×
        // 1,000,000 counted as sent.
        Ask();
        for (var i = 0; i < 5; i++) _limits.CountSent("ada", 1_000_000);
        Assert.Equal(CloudError.Unavailable, Assert.Throws<CloudException>(Ask).Code);
        // Earlier requests that are still waiting for their turn are rejected, too.
        Assert.Equal(CloudError.Unavailable, await CloudTests.Refusal(_memory.WaitToParse("ada", 100, Stop)));
        // The block must outlast a short pause, so asking again after 300 ms still fails.
        await Task.Delay(300, Stop);
        Assert.Throws<CloudException>(Ask);

        void Ask() => _limits.CountCall("ada", CloudRequest.Read, 100);
    }

    [Fact]
    public void Only_players_with_the_most_unread_data_are_disconnected()
    {
        var disconnected = new HashSet<string>();
        // Disposing marks the data as read. Although "honest" is sent 100 × 500,000 = 50,000,000,
        // nothing stays unread.
        for (var i = 0; i < 100; i++) Send("honest", 500_000).Dispose();
        Send("slow", 500_000);
        Assert.Empty(disconnected);
        // i % 5 spreads the sends over five accounts, so each leaves 20 × 1,000,000 unread,
        // against 500,000 for "slow". The set counts an account once even if its callback runs
        // repeatedly.
        for (var i = 0; i < 100; i++) Send($"greedy{i % 5}", 1_000_000);
        Assert.Equal(5, disconnected.Count);
        Assert.DoesNotContain("slow", disconnected);

        IDisposable Send(string account, int length) => _limits.CountSent(account, length, () => disconnected.Add(account));
    }

    [Fact]
    public async Task The_player_with_the_oldest_unread_data_is_disconnected_first()
    {
        var disconnected = new List<string>();
        // Nine accounts leave 8,100,000 unread in total, and Ada's message brings it to 9,100,000.
        // Hers is the largest, but the others have waited 500 ms longer, so age must decide. The
        // list would also reveal a second disconnection.
        for (var i = 0; i < 9; i++) _limits.CountSent($"crowd{i}", 900_000, () => disconnected.Add("crowd"));
        await Task.Delay(500, Stop);
        _limits.CountSent("ada", 1_000_000, () => disconnected.Add("ada"));
        Assert.Equal(["crowd"], disconnected);
    }

    [Fact]
    public async Task Requests_of_the_player_with_the_longest_queue_are_cancelled_first()
    {
        // Holding this turn keeps the other writes of "greedy" waiting, so their queued data piles
        // up.
        using var turn = await _queues.WaitForTurn("greedy", isWriting: true, Stop);
        // ToList starts the requests at once, since Select alone would run nothing. They queue 60
        // × 500,000 = 30,000,000, which is still accepted.
        var greedy = Enumerable.Range(0, 60).Select(_ => Ask("greedy")).ToList();
        Assert.False(greedy[^1].IsCompleted);
        await Ask("honest");
        // The second batch doubles the queued data to 60,000,000, which must cost "greedy" its
        // oldest request. The time limit makes the test fail with a TimeoutException instead of
        // hanging if nothing is cancelled.
        greedy.AddRange(Enumerable.Range(0, 60).Select(_ => Ask("greedy")));
        await Assert.ThrowsAnyAsync<OperationCanceledException>(() => greedy[0].WaitAsync(TimeSpan.FromSeconds(20), Stop));

        async Task Ask(string account)
        {
            // Cancelling through the callback ends the wait below with an exception, and the using
            // declarations then take the request out of the count.
            var cancellation = new CancellationTokenSource();
            using var queued = _memory.CountQueued(account, 500_000, cancellation.Cancel);
            using var ownTurn = await _queues.WaitForTurn(account, isWriting: true, cancellation.Token);
        }
    }

    /// <summary>Cards must be small, because everyone who opens a leaderboard is sent a hundred of them.</summary>
    [Fact]
    public void A_public_profile_stays_small_even_if_the_player_submits_too_much_data()
    {
        // The fifty long IDs alone make up 3,200 characters in Wares, 6,400 in Traits and 3,200 in
        // Boosters, far above the 4,000 allowed below. "hat_top" comes after them, so keeping just
        // the start of the list would lose it.
        var id = new string('\u0001', 64);
        var ids = Enumerable.Repeat(id, 50).Concat(Enumerable.Repeat("hat_top", 50)).ToList();
        var card = PlayerCards.Read((IReadOnlyDictionary<string, object?>)CloudValue.From(new MultiplayerProfile
        {
            Wares = [.. ids],
            Traits = [.. ids.Select(id => new StringColor(id, id))],
            Boosters = [.. ids.Select(static id => new StringInt(id, 1))],
            Perk = id,
        })!)!;
        Assert.Contains("hat_top", card.Wares);
        Assert.InRange(CloudWire.Write(card).Length, 0, 4000);
    }

    [Fact]
    public async Task Each_players_writes_run_one_at_a_time()
    {
        var first = await _queues.WaitForTurn("ada", isWriting: true, Stop);
        var second = _queues.WaitForTurn("ada", isWriting: true, Stop);
        // Neither Ada's read nor Bo's write may wait for Ada's first write. If one did, this would
        // not get past the await, because `first` is released further down.
        using (await _queues.WaitForTurn("ada", isWriting: false, Stop))
        using (await _queues.WaitForTurn("bo", isWriting: true, Stop))
            Assert.False(second.IsCompleted);
        first.Dispose();
        (await second).Dispose();
    }

    [Fact]
    public async Task Only_a_few_long_messages_are_parsed_at_a_time()
    {
        const int Length = 512 * 1024;
        // Four messages of 512 KiB, 2 MiB together, are admitted at once and hold their places
        // until disposed.
        var first = await Task.WhenAll(Enumerable.Range(0, 4).Select(number => _memory.WaitToParse($"{number}", Length, Stop)));
        using var cancellation = new CancellationTokenSource();
        // This request queues ahead of "waiting". Once cancelled, it must not take the place that
        // is freed later.
        var cancelled = _memory.WaitToParse("cancelled", Length, cancellation.Token);
        var waiting = _memory.WaitToParse("waiting", Length, Stop);
        await cancellation.CancelAsync();
        await Assert.ThrowsAnyAsync<OperationCanceledException>(() => cancelled);
        // A short message gets null instead of a turn: it passes straight through, even while long
        // ones wait.
        Assert.Null(await _memory.WaitToParse("short", 100, Stop));
        Assert.False(waiting.IsCompleted);
        first[0]!.Dispose();
        (await waiting)!.Dispose();
    }

    [Fact]
    public async Task A_forbidden_request_lowers_the_players_priority()
    {
        // Null means the work needn't wait for a turn. After the refused request below, the same
        // call returns a turn that has to be disposed.
        Assert.Null(await _queues.WaitIfBusy("ada", DatabaseWork.Move, Stop));
        Assert.Throws<CloudException>(() => _limits.Measure<bool>("ada", static () => throw new CloudException(CloudError.PermissionDenied, "Not yours")));
        using var turn = await _queues.WaitIfBusy("ada", DatabaseWork.Move, Stop);
        Assert.NotNull(turn);
    }

    [Fact]
    public async Task Players_who_send_little_data_are_served_before_those_who_send_a_lot()
    {
        const int Length = 512 * 1024;
        var admitted = await Task.WhenAll(Enumerable.Range(0, 4).Select(_ => Enter("greedy", Length)));
        // "greedy" queues first, but has counted 5 × 524,288 = 2,621,440 by then, against 60,000
        // for "honest".
        var greedy = Enter("greedy", Length);
        var honest = Enter("honest", 60_000);
        // This frees a single place. If "greedy" got it, the next line would wait forever, as that
        // turn is disposed only after the one of "honest".
        admitted[0]!.Dispose();
        (await honest)!.Dispose();
        (await greedy)!.Dispose();

        Task<IDisposable?> Enter(string account, int length)
        {
            // The size is counted before the wait starts, so that it can affect the request's
            // place in the queue.
            _limits.CountCall(account, CloudRequest.Write, length);
            return _memory.WaitToParse(account, length, Stop);
        }
    }
}
