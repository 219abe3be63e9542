/*
 * Checks how chests are filled, shown, opened and paid out, and that their contents survive a
 * restart. Start opens a game on the folder of the test and first quits the one before, so calling
 * it again acts as a restart with the same save. Opening a chest and paying it out are separate
 * steps: OpeningRecorder receives the results without claiming them, so a test can complete the
 * chest itself or quit in between. ChestUnpacker is also used directly, to draw contents many
 * times.
 */
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Players.Prizes;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Tests.Save;

namespace Varnolo.Tests.Economy;

public sealed class ChestTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    /// <summary>
    /// Replaced at each restart. Chests and Gems read it anew on each use, so they refer to the
    /// current game.
    /// </summary>
    private GameRun _run;

    public ChestTests() => _run = Start();

    private GachaManager Chests => _run.Get<GachaManager>();
    private int Gems => _run.Gems;

    [Fact]
    public void A_full_star_chest_opens_once_and_gives_what_it_shows()
    {
        // Eight stars aren't enough, and with nine more there are 17. The surplus isn't kept,
        // because the count is 0 after opening.
        Chests.AddStars(8);
        Assert.False(Chests.OpenStarChest());
        Chests.AddStars(9);
        var recorder = new OpeningRecorder(Chests);
        var gems = Gems;
        Assert.True(Chests.OpenStarChest());
        Assert.False(Chests.OpenStarChest());
        Assert.Equal(0, Chests.GetStars());
        Assert.Equal(GachaManager.StarBoxStars, Chests.UnlockStars);
        // Opening alone pays nothing, since the recorder doesn't claim. The prizes arrive with
        // CompleteChest, and its second call must not pay them again.
        Assert.Equal(gems, Gems);

        var chest = Assert.Single(Assert.Single(recorder.Openings));
        Assert.Equal(["30 jewel", "1 perk_take_ball_item"], chest.RarePrizes.Select(Describe));
        Chests.CompleteChest();
        Chests.CompleteChest();
        Assert.Equal(gems + 30, Gems);
        Assert.Equal(1, CountOf("perk_take_ball_item"));
    }

    [Fact]
    public void The_star_chest_that_is_shown_is_the_one_that_opens()
    {
        // The existing manager was resolved with the real chests, so a new one is created after
        // the provider has been replaced.
        _run.Resolver.MergeResolver(new Dictionary<Type, IService?> { [typeof(IChestConfigProvider)] = new HundredStarChests() });
        var chests = new GachaManager();
        chests.ResolveDependencies(_run.Resolver);
        var recorder = new OpeningRecorder(chests);
        _run.Player.RememberOpenedStarChest();
        chests.AddStars(GachaManager.StarBoxStars);
        var shown = chests.GetStarChest();
        Assert.True(chests.OpenStarChest());
        // Among 100 chests of equal weight, a second draw would pick the same one by chance in 1
        // of 100 runs, so a match means that the shown chest was kept.
        Assert.Equal(shown, Assert.Single(Assert.Single(recorder.Openings)).Chest);
    }

    [Fact]
    public void Quitting_while_chests_are_being_opened_loses_no_rewards()
    {
        // Takes the openings without completing them, so all three chests are still unpaid when
        // the game quits.
        _ = new OpeningRecorder(Chests);
        var gems = Gems;
        Chests.OpenChests([Chests.GetChest("boss", 10), Chests.GetChest("boss", 20)]);
        Chests.AddStars(9);
        Chests.OpenStarChest();
        // The first restart has to pay what is owed, and the second must not pay it again. Of the
        // 90 gems, 30 come from the star chest, as in the test above, and 60 from the two boss
        // chests.
        for (var start = 0; start < 2; start++)
        {
            _run = Start();
            _run.Host.RunUntil(() => Gems == gems + 90);
            Assert.Equal(3, CountOf("boost_incinerate_item"));
            Assert.Equal(3, CountOf("boost_swap_item"));
            Assert.Equal(1, CountOf("perk_take_ball_item"));
        }
    }

    [Fact]
    public void Until_boosts_are_unlocked_chests_contain_more_gems_instead()
    {
        var chest = Chests.GetChest("adchest", 5);
        Assert.Equal("13-16", Assert.Single(chest.GetPotentialItems()).Display);
        Assert.InRange(Assert.Single(_run.Get<ChestUnpacker>().DrawWonRewards(chest)).Amount, 13, 16);
        // Moves the player to level 11, where the chest holds gems and a random boost rather than
        // one larger amount of gems.
        _run.Get<SaveGameManager>().MainSagaProgression.NextLevel = 11;
        Assert.Equal(["jewel", "random"], Chests.GetChest("adchest", 11).GetPotentialItems().Select(static item => item.Name));
    }

    [Fact]
    public void Every_level_has_a_chest_of_each_type()
    {
        string[] types = ["star", "boss", "adchest", "bundle", "weekendbundle"];
        // After winning the last level, a player's next level is one beyond it.
        for (var level = 1; level <= SagaProgression.LastLevel + 1; level++) Assert.All(types, type => Assert.NotEqual(Chest.None, Chests.GetChest(type, level)));
        // Chests of this type are expected from level 11 on, so they are checked apart from the
        // others.
        for (var level = 11; level <= 1000; level++) Assert.NotEqual(Chest.None, Chests.GetChest("powerup", level));
    }

    [Fact]
    public void Random_rewards_respect_their_ranges_and_weights()
    {
        // A fixed seed makes the draws repeatable, so the limits below can't fail by chance from
        // run to run.
        Varnolo.Core.Utilities.Random.InitState(7);
        var unpacker = _run.Get<ChestUnpacker>();
        // Tests the limits: gems include their maximum, so 3 to 5 gives 3, 4 and 5, but lives
        // don't, so 1 to 3 gives 1 and 2. Boosts have a minimum above their maximum and yield the
        // minimum, 9. The cosmetic is certain by its chance, but its group doesn't exist, so none
        // is drawn.
        var chest = new Chest
        {
            MinJewels = 3, MaxJewels = 5, MinLives = 1, MaxLives = 3, MinRandomBoosts = 9, MaxRandomBoosts = 2, BoostTypeOverride = "boost_swap",
            CosmeticChance = 100, CosmeticQuantity = 2, CosmeticGroups = ["nothing"],
        };
        var drawn = Enumerable.Range(0, 300)
            .SelectMany(_ => unpacker.DrawBoughtRewards(chest))
            .ToLookup(static reward => reward.RewardItemType, static reward => reward.Amount);
        Assert.Equal([3, 4, 5], drawn[RewardItemType.Gem].Distinct().Order());
        Assert.Equal([1, 2], drawn[RewardItemType.Lives].Distinct().Order());
        Assert.Equal([9], drawn[RewardItemType.Boost].Distinct());
        Assert.Empty(drawn[RewardItemType.Cosmetic]);

        // Chests without a weight can't be selected, and the result is Chest.None, as for an empty
        // list.
        Assert.Equal(Chest.None, Chest.SelectChestFromFilteredList([new() { Name = "a" }, new() { Name = "b" }]));
        Assert.Equal(Chest.None, Chest.SelectChestFromFilteredList([]));
        Chest[] weighted = [new() { Name = "often", TypeWeight = 30 }, new() { Name = "rare", TypeWeight = 10 }];
        // A weight of 10 out of 40 gives a quarter, about 100 of 400 draws. The range allows 40
        // either way.
        Assert.InRange(Enumerable.Range(0, 400).Count(_ => Chest.SelectChestFromFilteredList(weighted).Name == "rare"), 60, 140);
    }

    /// <summary>A remote table may have been written for a later version of the game.</summary>
    [Fact]
    public void A_chest_never_contains_items_unknown_to_the_game()
    {
        var unpacker = _run.Get<ChestUnpacker>();
        var boosts = _run.Get<IPowerUpsConfigProvider>().Data.PowerUps;
        var cosmetics = _run.Get<ICosmeticItemsConfigProvider>().Data;
        var group = cosmetics.Groups.Find(static group => group.Name == ChestUnpacker.SoldCosmetics)!;
        _run.Get<SaveGameManager>().MainSagaProgression.NextLevel = 40;
        // Gives the player all known items that are still missing, so the unknown hat would be the
        // one cosmetic left to draw.
        foreach (var missing in unpacker.GetMissingCosmetics([ChestUnpacker.SoldCosmetics]))
            _run.Player.AddWare(_run.Get<IResourceLoadTask<AssetRepository>>().Resource!.GetStageasset<Ware>(missing.ItemId)!);
        boosts.Add(new() { Id = "boost_of_tomorrow", MinLevel = 1 });
        cosmetics.Cosmetics.Add(new() { ItemId = "hat_of_tomorrow", ChanceWeight = 1_000_000, RarityLabel = "common" });
        group.ItemNames!.Add("hat_of_tomorrow");
        try
        {
            var chest = new Chest { MinRandomBoosts = 1, MaxRandomBoosts = 1, CosmeticChance = 100, CosmeticQuantity = 1, CosmeticGroups = [group.Name!] };
            var drawn = Enumerable.Range(0, 100).SelectMany(_ => unpacker.DrawBoughtRewards(chest)).ToArray();
            // Each of the 100 chests still has to give two rewards, so the unusable cosmetic is
            // replaced rather than left out.
            Assert.Equal(200, drawn.Length);
            Assert.DoesNotContain(drawn, static reward => reward.Id.Contains("tomorrow"));
        }
        finally
        {
            // The entries were added to the config data itself, so they are removed even after a
            // failure, or later draws could meet them.
            boosts.RemoveAll(static boost => boost.Id == "boost_of_tomorrow");
            cosmetics.Cosmetics.RemoveAll(static piece => piece.ItemId == "hat_of_tomorrow");
            group.ItemNames!.Remove("hat_of_tomorrow");
        }
    }

    /// <summary>
    /// A chance below 100 means that the chest may contain nothing of the kind, so the range starts
    /// at 0. Equal limits are shown as one number.
    /// </summary>
    [Theory]
    [InlineData(100, 5, 10, "5-10")]
    [InlineData(30, 1, 1, "0-1")]
    [InlineData(100, 3, 3, "3")]
    public void A_chest_shows_the_range_of_its_possible_contents(int chance, int min, int max, string text) =>
        Assert.Equal(text, new ChestPotentialPrize(Prize.Type.Currency, "jewel", chance, min, max).Display);

    public void Dispose()
    {
        // The game has to quit before the folder that it saves to is deleted.
        _run.Quit();
        TestFolder.Delete(_folder);
    }

    private GameRun Start()
    {
        // Null when called from the constructor. Later, the old game has to finish with the folder
        // before the new one loads from it.
        _run?.Quit();
        var run = new GameRun(_folder);
        run.Host.Run(run.Get<GachaManager>().Initialize);
        return run;
    }

    /// <summary>
    /// Adds up all entries with this ID, as a ware may be spread over several. Entries without a
    /// ware match nothing.
    /// </summary>
    private int CountOf(string ware) => _run.Player.MultiWareInventory.MultiItems.Where(item => item.Ware?.ID == ware).Sum(static item => item.Amount);

    private static string Describe(RarePrize rare) => rare.Prize.PrizeType == Prize.Type.Currency
        ? $"{rare.Prize.CurrencyAmount.IntValue} {rare.Prize.CurrencyAmount.Currency!.ID}"
        : $"{rare.Prize.MultiWare.Amount} {rare.Prize.MultiWare.Ware!.ID}";

    /// <summary>Records the chests that are opened, without claiming what they contain.</summary>
    private sealed class OpeningRecorder : GachaManager.OpenGachaBoxListener
    {
        public OpeningRecorder(GachaManager chests) => chests.AddOpenGachaBoxListener(this);

        public List<IReadOnlyList<ChestDrawResult>> Openings { get; } = [];

        /// <summary>
        /// One entry per opening, which may hold several chests. This is why tests unwrap it with
        /// Assert.Single twice.
        /// </summary>
        public void OnOpenGachaBox(IReadOnlyList<ChestDrawResult> results, GachaBoxOpener? opener) => Openings.Add(results);
    }

    /// <summary>
    /// Offers 100 chests of equal weight for whatever type is asked, told apart by their names "0"
    /// to "99".
    /// </summary>
    private sealed class HundredStarChests : TestService, IChestConfigProvider
    {
        public ChestsConfigData Data { get; } = new()
        {
            Chests = [.. Enumerable.Range(0, 100).Select(static i => new Chest { Name = $"{i}", TypeWeight = 1, MaxLevel = 1000, MaxJewels = 1 })],
        };

        public string ConfigTypeName => "";
        public bool IsBakedBaselineDataUpToDate => true;

        public Task Initialize(bool force) => Task.CompletedTask;

        public Chest GetChest(string name) => Chest.None;

        public IEnumerable<Chest> GetChestsOfType(string type) => Data.Chests;

        public Chest GetDefault() => Chest.None;
    }
}
