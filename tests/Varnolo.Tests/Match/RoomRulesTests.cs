/*
 * Checks which reason a player gets when joining a friend's room under incompatible rules, and
 * when used free rooms become available again. The join test creates a room in an embedded cloud
 * on a temporary disk as one player, then joins as another through the matchmaker. The free room
 * test drives a save data provider with a clock that it moves by hand.
 */
using Stagix.Tests;
using Varnolo.Match.Online;
using Varnolo.Online;
using Varnolo.Online.Cloud.Embedded;

namespace Varnolo.Tests.Match;

public class RoomRulesTests
{
    /// <summary>The friend's rules version is null if their game doesn't specify one.</summary>
    [Theory]
    [InlineData(1L, 2, Matchmaker.OutdatedFriend)]
    [InlineData(null, 2, Matchmaker.OutdatedFriend)]
    [InlineData(3L, 2, Matchmaker.OutdatedGame)]
    [InlineData(-2L, -1, Matchmaker.OutdatedGame)]
    [InlineData((long)int.MinValue, -1, Matchmaker.OutdatedGame)]
    [InlineData(-1L, 2, Matchmaker.OtherBoard)]
    public async Task Players_who_cannot_enter_a_room_learn_whose_game_is_outdated(long? friendRules, int ownRules, string expectedReason)
    {
        var stop = TestContext.Current.CancellationToken;
        using var disk = new TestDisk();
        using var cloud = new EmbeddedCloud(disk.At("cloud.db"), disk.At("account.json"), new());
        await cloud.Account.SignInAnonymously(stop);
        var room = (IReadOnlyDictionary<string, object?>)(await cloud.Functions.Call(
            FirebaseFunctionParameterConstants.Region, FirebaseFunctionConstants.CreateMatchQueueEntry,
            new Dictionary<string, object?> { ["playerID"] = "ada", ["playerLevel"] = 9, ["rules"] = friendRules }, stop))!;
        string? actualReason = null;
        // Joining has to fail by cancellation, and the reason must arrive through the callback.
        // Rules of the same sign compare by magnitude, so -2 against -1 means the own game is
        // outdated, while -1 against 2 means another board. The magnitude of int.MinValue doesn't
        // fit in an int, hence its own row.
        await Assert.ThrowsAsync<OperationCanceledException>(() => Matchmaker.JoinFriend(
            cloud.Documents, new("bo", Level: 9, Boosts: [], ownRules), $"{room["roomID"]}", reason => actualReason = reason, stop));
        Assert.Equal(expectedReason, actualReason);
    }

    [Fact]
    public void A_clock_that_was_ahead_does_not_block_free_rooms()
    {
        var clock = new TestClock();
        using var run = new GameRun();
        var rooms = new PwfSaveDataProvider(clock);
        rooms.ResolveDependencies(run.Resolver);
        rooms.UseFreeRoomGeneration();
        // The room was used at a time that now lies a year ahead. Two cooldown calls four hours
        // apart must still free it, without waiting for that year to pass.
        clock.Now -= TimeSpan.FromDays(365);
        rooms.CooldownFreeRoomGeneration(4);
        clock.Now += TimeSpan.FromHours(4);
        rooms.CooldownFreeRoomGeneration(4);
        Assert.Equal(0, rooms.GetUsedFreeRoomCount());
    }
}
