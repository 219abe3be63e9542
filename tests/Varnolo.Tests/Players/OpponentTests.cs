/*
 * Tests the opponents of a duel: how a bot picks its turn, how bots are generated for a league and
 * how a player's public card becomes a PvpOpponentProfile. The turn test feeds SkillLevel with
 * Turn records parsed from short texts. The others take the player and the assets from a
 * PlayerFixture and inspect the finished opponent, including which outfit it shows.
 */
using Varnolo.Art.Avatars;
using Varnolo.Match.Older;
using Varnolo.Online;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Looks;
using Varnolo.Players.Profiles;

namespace Varnolo.Tests.Players;

public class OpponentTests
{
    private readonly PlayerFixture _fixture = new();

    /// <summary>Turns are written as the store difference, followed by p for a powerup or c for a capture.</summary>
    [Theory]
    [InlineData("9 8 7 6 5 4 3 2 1 0 -1", 100, 0, 9)]
    [InlineData("9 8 7 6 5 4 3 2 1 0 -1", 50, 0, 4)]
    [InlineData("9 8 7 6 5 4 3 2 1 0 -1", 0, 0, -1)]
    [InlineData("9 8 7 6 5 4 3 2 1 0 -1", 50, -11, 9)]
    [InlineData("9 8c 7", 100, 0, 8)]
    [InlineData("9p 8 7", 100, 7, 8)]
    [InlineData("9p 8 7", 100, 6, 9)]
    [InlineData("2p 1p", 100, 5, 2)]
    public void Skill_determines_which_of_the_ranked_turns_is_chosen(string turns, float percentile, int storeDifference, int chosen)
    {
        Turn[] candidates = [.. turns.Split(' ').Select(turn => new Turn(int.Parse(turn.TrimEnd('p', 'c')), turn.EndsWith('p'), turn.EndsWith('c')))];
        var skill = new SkillLevel(percentile, BoostScoreDifference: 10, BoostScoreAmount: 60, PowerupsStoreCountDifferenceThreshold: 3);
        // Percentile 100 takes the best of the eleven turns, 0 the worst and 50 the middle one, 4.
        // At -11 the bot is more than 10 behind, so 50 + 60 reaches the best turn. A powerup has
        // to gain at least 3: from 6 to 9 it does, from 7 to 9 it doesn't, so 8 is chosen. If all
        // turns use powerups, the best still wins. A turn that opens with a capture beats a higher
        // one.
        Assert.Equal(chosen, skill.Choose(candidates, storeDifference)!.StoreDifference);
    }

    [Fact]
    public void A_generated_bot_fits_its_league()
    {
        var loadout = new LoadoutData([new("Swap", 2), new("boost_back_one", 3)], "perk_take_ball");
        LeagueData[] leagues = [.. Enumerable.Range(1, 13)
            .Select(league => new LeagueData { Number = league, MaxTrophies = league * 100, LoadoutData = loadout })];
        var generator = new ProfileGenerator([" Ada ", "Bo"], league => leagues[league - 1], _fixture.Assets);
        _fixture.Player.SetTrophies(1000);
        // Trophies start at the maximum of the league below, so league 5 spans 400 to 499. The
        // last league may go past its own maximum of 1300.
        foreach (var (league, min, max) in ((int, int, int)[])[(1, 0, 99), (5, 400, 499), (13, 1200, 1999)])
        {
            var bot = generator.GenerateCharacterProfile(leagues[league - 1], default, _fixture.Player);
            Assert.InRange(bot.Trophies, min, max);
            Assert.Contains(bot.Username, (string[])["Ada", "Bo"]);
            Assert.Equal(2, bot.GetPowerupAmount(_fixture.Powerup("boost_swap")));
            Assert.Equal(3, bot.GetPowerupAmount(_fixture.Powerup("boost_back_one")));
            Assert.Equal(1, bot.GetPowerupAmount(_fixture.Powerup("perk_take_ball")));
            // The perk has an amount, as checked above, but isn't listed with the boosts.
            Assert.Equal(["boost_swap", "boost_back_one"], bot.GetPowerups().Select(static boost => boost?.ID));
        }
    }

    [Fact]
    public void An_online_opponent_is_created_from_their_public_profile()
    {
        _fixture.Player.SetUsername("Ada");
        _fixture.Player.AddMultiWare(_fixture.Ware("boost_swap_item").OfAmount(5));
        var card = MultiplayerProfile.Of(_fixture.Player);
        // Neither red, null nor an eight-digit value is accepted as a colour, so those three
        // traits have to be missing from the look.
        card.Traits = [new("Skin", "#8A5A3C"), new("Hair", "red"), new("Cloth", null!), new("Lips", "#8A5A3C00")];
        var opponent = new PvpOpponentProfile(card, "ada", default, _fixture.Player.DefaultInventory, _fixture.Assets);
        var loadout = opponent.GetLoadout();
        var boost = _fixture.Powerup("boost_swap");
        Assert.Equal("Ada", opponent.Username);
        Assert.Equal("boost_swap", Assert.Single(opponent.GetPowerups())!.ID);
        // The player owns five of the boost, yet none may be left for the opponent after these two
        // uses.
        loadout.ConsumePowerup(boost);
        loadout.ConsumePowerup(boost);
        Assert.False(loadout.Source!.HasPowerupAvailable(boost), "The opponent could use the boost twice");
        Assert.DoesNotContain(opponent.CurrentLook!.Traits, static trait => trait.Name is "Hair" or "Cloth" or "Lips");
    }

    [Fact]
    public void Opponents_see_the_default_face_only_if_the_player_has_chosen_it()
    {
        var player = _fixture.Player;
        player.SetUsername("Ada");
        player.WearNew(Look.Of(Cast.You.Outfit, _fixture.Assets));
        Assert.NotEqual(Cast.You.Outfit, CreateOpponent().Outfit);
        // Without this tag, the default outfit doesn't count as chosen and opponents see another
        // one.
        player.AddMigrationTag(PlayerProfile.HasFaceTag);
        Assert.Equal(Cast.You.Outfit, CreateOpponent().Outfit);

        // Makes a new card on each call, so the second opponent reflects the added tag.
        PvpOpponentProfile CreateOpponent() => new(MultiplayerProfile.Of(player), "ada", default, player.DefaultInventory, _fixture.Assets);
    }

    [Theory]
    [InlineData("You")]
    [InlineData("Mira")]
    public void A_player_named_after_a_character_does_not_get_their_face(string name)
    {
        _fixture.Player.SetUsername(name);
        _fixture.Player.WearNew(Look.Of(Cast.You.Outfit, _fixture.Assets));
        var opponent = new PvpOpponentProfile(MultiplayerProfile.Of(_fixture.Player), "mira", default, _fixture.Player.DefaultInventory, _fixture.Assets);
        // The player wears the default outfit without the tag, so the opponent gets a different
        // one, which must not be that of the character with the same name.
        Assert.NotEqual(Cast.Find(name)!.Outfit, opponent.Outfit);
    }

    private sealed record Turn(int StoreDifference, bool UsesPowerup, bool BeginsWithCaptureOrFreeMove) : ICandidateTurn
    {
        public bool BeginsWithPowerup => UsesPowerup;
        public bool IsOver => false;
    }
}
