/*
 * Checks which values the game events carry for each game type. One set of activity, player and
 * ending data is used for the supported types, so differences in the parameters come from the type
 * alone. An unsupported type must fail with its name in the message.
 */
using Varnolo.Match.Session;
using Varnolo.Tracking.Events;
using Varnolo.Tracking.Game;

namespace Varnolo.Tests.Tracking;

public class GameModeTests
{
    [Theory]
    [InlineData(GameType.Saga, "[id, ];[perk_equipped, ];[perk_activated_count, 0]", 4, 7, true)]
    [InlineData(GameType.PvP, "[id, Bo];[perk_equipped, ];[perk_activated_count, 1]", 0, 7, true)]
    [InlineData(GameType.PwF, "[id, Bo];[perk_equipped, ];[perk_activated_count, 1]", 0, 0, false)]
    public void The_game_finished_event_includes_only_values_that_apply_to_the_game_type(GameType type, string opponent, int stars, int coins, bool infiniteLives)
    {
        // PerkEquipped belongs to the local player, so perk_equipped stays blank in the opponent's
        // text for each type.
        var activity = new GameActivityTrackerService { OpponentId = "Bo", Target = 25, PerkEquipped = "TakeOne" };
        // All activations are the opponent's: one perk and three boosts, of which Swap occurs
        // twice. This gives the perk count 1 and "[Swap, 2];[Burn, 1]".
        activity.CountActivation(isLocalPlayer: false, "TakeOne", isPerk: true);
        activity.CountActivation(isLocalPlayer: false, "Swap", isPerk: false);
        activity.CountActivation(isLocalPlayer: false, "Burn", isPerk: false);
        activity.CountActivation(isLocalPlayer: false, "Swap", isPerk: false);
        var player = new FakePlayerFacts { HasInfiniteLives = true };
        var ending = new GameEnding(type, "g1", IsWon: true, IsForfeited: false, Level: 5, PlayerScore: 25, OpponentScore: 17, Stars: 4, CoinsEarned: 7);

        var parameters = GameFinishedEvent.SetParameters(new GameModeEventContext().CreateGameFinishedEvent(ending, activity, player));
        // Saga leaves out the opponent's data although it was recorded. Of the 4 stars, 7 coins
        // and infinite lives supplied, PvP drops only the stars and PwF drops all three.
        Assert.Equal([opponent, type == GameType.Saga ? null : "[Swap, 2];[Burn, 1]", stars, coins, infiniteLives],
            new[] { "opponent", "opponent_boost_activated", "stars_gained", "coins_gained", "is_infinite_lives" }.Select(key => parameters[key]));
    }

    [Fact]
    public void An_unsupported_game_type_is_named_in_the_exception() => Assert.Equal("Unsupported game type: StreakMode",
        Assert.Throws<InvalidOperationException>(() => new GameModeEventContext()
            .CreateGameStartEvent(GameType.StreakMode, null, new GameActivityTrackerService(), new FakePlayerFacts())).Message);
}
