/*
 * Runs searches against a queue entry and a match document in the cloud, and plays the opponent by
 * changing the match from outside the game. Many tests pair the two players, wait until the player
 * is marked present, and then let the opponent arrive, cancel the search or cut the connection.
 * The order decides the outcome: cancelling voids the match before the opponent is present, but
 * comes too late afterwards.
 */
using Varnolo.Core.Utilities;
using Varnolo.Match.Duels;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Referee;

namespace Varnolo.Tests.Match.Online;

/// <summary>Tests searches for an opponent, from the first request until both players have joined the match.</summary>
public sealed class MatchSearchTests : OnlineGameTests
{
    [Fact]
    public void A_match_the_opponent_left_while_the_player_was_offline_is_not_played()
    {
        PairWithOpponentWhileOffline();
        LetOpponentLeave();
        GoOnline();
        RunUntil(() => IsInQueue);
        Assert.False(IsMatchFound);
    }

    [Fact]
    public void A_search_can_be_cancelled_until_the_opponent_has_arrived()
    {
        PairWithOpponent(Search);
        WaitUntilPlayerHasJoined();
        Game.Host.Do(Matchmaking.CancelFind);
        RunUntil(() => ReadResult()?.IsVoid == true);
        Assert.False(IsMatchFound);
    }

    [Fact]
    public void A_search_cancelled_after_the_opponent_has_arrived_still_finds_the_match()
    {
        PairWithOpponent(Search);
        WaitUntilPlayerHasJoined();
        // This step makes the difference to the test above: with both players present, the match
        // stands despite the cancellation.
        LetOpponentJoin();
        Game.Host.Do(Matchmaking.CancelFind);
        RunUntil(() => IsMatchFound);
    }

    /// <summary>The player cancels while offline and starts a level. Once they are online again, the game finds the match and leaves it.</summary>
    [Fact]
    public void Cancelling_offline_as_the_opponent_arrives_costs_nothing()
    {
        PairWithOpponent(Search);
        WaitUntilPlayerHasJoined();
        GoOffline();
        LetOpponentJoin();
        Game.Host.Do(Matchmaking.CancelFind);
        // The handler is in place before the connection returns, because the match can be reported
        // as soon as the game learns of it.
        Duels.SubscribeToMatchFound(Duels.LeaveFoundMatch);
        GoOnline();
        RunUntil(() => ReadResult() != null);
        Assert.True(ReadResult()!.IsVoid);
    }

    [Fact]
    public void Quitting_the_game_as_the_opponent_arrives_costs_nothing()
    {
        PairWithOpponent(Search);
        WaitUntilPlayerHasJoined();
        LetOpponentJoin();
        Game.Dispose();
        // The result is read without waiting, so it must be in the cloud by the time Dispose
        // returns.
        Assert.True(ReadResult()?.IsVoid);
    }

    [Fact]
    public void An_opponent_who_leaves_right_after_arriving_loses_the_match()
    {
        PairWithOpponent(Search);
        WaitUntilPlayerHasJoined();
        // Both changes happen between frames, so the opponent has already gone when the game next
        // runs. Having arrived still counts: the match is found and won instead of the search
        // going on.
        RunBetweenFrames(async () =>
        {
            await SetOpponentPresence(isPresent: true);
            await SetOpponentPresence(isPresent: false);
        });
        RunUntil(() => IsMatchFound);
        Launch();
        RunUntil(() => Settlement.LastOutcome != null);
        Assert.True(Settlement.LastOutcome!.IsWon);
    }

    [Fact]
    public void A_search_cancelled_offline_leaves_the_queue_once_the_connection_is_back()
    {
        Game.Host.Do(Search);
        RunUntil(() => IsInQueue);
        GoOffline();
        CancelSearch();
        GoOnline();
        RunUntil(() => !IsInQueue);
        Assert.False(IsMatchFound);
    }

    [Fact]
    public void A_search_cancelled_offline_voids_its_match_once_the_connection_is_back()
    {
        PairWithOpponentWhileOffline();
        CancelSearch();
        GoOnline();
        RunUntil(() => ReadResult()?.IsVoid == true);
        Assert.False(IsMatchFound);
    }

    [Fact]
    public void Quitting_the_game_during_a_search_leaves_the_queue()
    {
        var queueEntry = CloudPath.Of(FirestoreConstants.MatchQueueCollectionName, PlayerId);
        Game.Host.Do(Search);
        RunUntil(() => IsInQueue);
        Game.Quit();
        Assert.False(Read(queueEntry).Exists);
    }

    [Fact]
    public void An_opponent_who_arrives_as_the_connection_breaks_is_found_later()
    {
        PairWithOpponent(Search);
        var conditions = Game.Get<CloudConditions>();
        IDisposable? listener = null;
        // Break the connection at the moment the game learns of the opponent's arrival, before it can read their card.
        Game.Host.Do(() => listener = Game.Get<ICloud>().Documents.Listen(DuelDocument.GetPath(MatchId), match =>
        {
            if (DuelDocument.FindAbsent(match).Length == 0) conditions.IsOffline = true;
        }));
        LetOpponentJoin();
        RunUntil(() => conditions.IsOffline);
        // Left active, the listener would take the game offline again when the match is next
        // reported.
        listener!.Dispose();
        RunInRealTime(seconds: .5);
        GoOnline();
        RunUntil(() => IsMatchFound);
        Assert.Equal("Bo", Duels.GetDuel().OpponentProfile!.Username);
    }

    /// <summary>
    /// Each case spoils one field: a board entry of 50000 where the others are 4 or 0, a turn
    /// length that isn't a number, and negative rules.
    /// </summary>
    [Theory]
    [InlineData("board", """[50000,4,4,4,4,4,0,4,4,4,4,4,4,0]""")]
    [InlineData("turnSeconds", """{"@number":"NaN"}""")]
    [InlineData("rules", "-1")]
    public void A_bot_steps_in_if_the_servers_match_is_unplayable(string field, string value)
    {
        PairWithOpponent(Search);
        // Both players are marked present in the same write, so that only the spoiled field keeps
        // the match from being played.
        ChangeMatch(new() { [field] = StoredValue.Read(value), ["player1Present"] = true, ["player2Present"] = true });
        RunUntil(() => IsMatchFound);
        Assert.False(Duels.GetDuel().IsRemoteGame);
    }

    /// <summary>The server schedules the start far in the future, so neither player counts as late.</summary>
    [Fact]
    public void A_bot_steps_in_if_the_match_never_starts()
    {
        PairWithOpponent(Search);
        ChangeMatch(new() { [DuelDocument.StartsAt] = new DateTime(9000, 1, 1) });
        // Joining comes first, so that only the start is still missing. Shifting the clock by 60
        // seconds then passes the limit of about 30 without a real wait.
        WaitUntilPlayerHasJoined();
        // The game gives up after about half a minute.
        GameClock.Shift = TimeSpan.FromMinutes(1);
        RunUntil(() => IsMatchFound);
        Assert.False(Duels.GetDuel().IsRemoteGame);
    }

    [Fact]
    public void An_abandoned_room_does_not_affect_the_next_search()
    {
        var failures = new List<string>();
        Matchmaking.OnRoomFull += () => failures.Add("Room not found");
        Matchmaking.SubscribeToMatchCancel(() => failures.Add("Search cancelled"));
        // The room can be found, but its owner is gone.
        var room = new Dictionary<string, object?>
        {
            ["room_code"] = "ROOM42", ["rules"] = DuelTerms.CurrentRules, ["waitsSince"] = DateTime.UtcNow.AddHours(-1),
        };
        WriteToDatabase(DocumentWrite.Set(CloudPath.Of(FirestoreConstants.MatchQueueCollectionName, OpponentId), room));

        Game.Get<CloudConditions>().Delay = TimeSpan.FromSeconds(.5);
        // With a delay of 0.5 seconds, the room is found after about 0.5 and the answer to the
        // request to enter is due after about 1, so a wait of 0.75 ends between the two.
        Game.Host.Do(() => Matchmaking.JoinFriend("ROOM42", seconds: 3000));
        // Wait until the game has found the room and its request to enter is on the way.
        RunInRealTime(seconds: .75);
        // Both calls run in one step, so the late answer to the old request arrives during the new
        // search, which it must not end.
        Game.Host.Do(() =>
        {
            Matchmaking.CancelFind();
            Matchmaking.FindStranger(seconds: 3000);
        });
        // The second condition ends the wait if the search fails, so that the checks below report
        // the reason.
        RunUntil(() => IsInQueue || !Matchmaking.IsFindingMatch);
        Assert.Empty(failures);
        Assert.True(Matchmaking.IsFindingMatch);
    }

    private void WaitUntilPlayerHasJoined() => RunUntil(() => DuelDocument.IsPresent(ReadMatch(), Terms!, PlayerId));

    /// <summary>
    /// Cancels and waits for the notice, which also comes while offline. The handler is added
    /// before the call so that an immediate notice isn't missed.
    /// </summary>
    private void CancelSearch()
    {
        var hasEnded = false;
        Matchmaking.SubscribeToMatchCancel(() => hasEnded = true);
        Game.Host.Do(Matchmaking.CancelFind);
        RunUntil(() => hasEnded);
    }
}
