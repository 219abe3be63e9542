/*
 * Checks what GameResults works out from its winner and losers: the opponent, the smallest score
 * margin and the result of one participant.
 */
using Varnolo.Match.Session.Games;
using Varnolo.Players.Profiles;

namespace Varnolo.Tests.Match;

public class GameResultsTests
{
    [Fact]
    public void The_opponent_is_the_first_participant_other_than_the_player()
    {
        var player = new PlayerProfile();
        var bot = new NodeCharacterProfile();
        var secondBot = new NodeCharacterProfile();
        var results = new GameResults
        {
            Winner = new() { Profile = player, Score = 30 },
            Losers = [new() { Profile = bot, Score = 20 }, new() { Profile = secondBot, Score = 25 }],
        };
        Assert.Equal(bot, results.GetOpponentProfile<CharacterProfile>());
        // The margin is taken to the closest loser: 30 - 25 = 5, not 30 - 20 = 10.
        Assert.Equal(5f, results.GetMinScoreDifference());
        Assert.Equal(25, results.GetPlayerGameResult(secondBot).Score);
        // A profile that took no part yields the default result instead of an exception.
        Assert.Equal(default, results.GetPlayerGameResult(new PlayerProfile()));

        Assert.Same(bot, new GameResults { Winner = new() { Profile = bot }, Losers = [new() { Profile = player }] }.GetOpponentProfile());
        Assert.Null(new GameResults { Winner = new() { Profile = player } }.GetOpponentProfile());
    }
}
