/*
 * Checks how remote config reaches the tables, from download to merged and validated data.
 * RemoteConfigManager fetches the values within a timeout and keeps them in a file for the next
 * start, and each table then combines its remote text with a baseline or falls back to the shipped
 * data. The tests prepare a ConfigWorld with shipped tables, remote values and cloud conditions,
 * call Load, and look at both the table and the logged errors. To imitate the next start of the
 * game, they create a second manager on the same registry, which therefore shares the files of the
 * first.
 */
using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Debug.Logs;
using Varnolo.Debug.Overlay;
using Varnolo.Economy.Chests;
using Varnolo.Economy.Offers;

namespace Varnolo.Tests.Config;

public class RemoteConfigTests
{
    private const string ShippedTable =
        """{"baseline":"1","fruits":[{"id":1,"name":"fig","weight":3},{"id":2,"name":"kiwi","weight":5},{"id":3,"name":"plum","weight":4}]}""";
    /// <summary>
    /// Uses the same ids as the shipped table but other names and weights, so the result reveals
    /// which baseline was taken.
    /// </summary>
    private const string SecondBaseline = """{"baseline":"2","fruits":[{"id":1,"name":"date","weight":1},{"id":2,"name":"lime","weight":2}]}""";

    /// <summary>
    /// Rows are matched by id, and rows that the change doesn't mention stay. A row with nothing
    /// but an id removes its fruit: the second case drops fig, changes kiwi and keeps plum. In the
    /// third case fig stays, because its row has a taste, though an empty one. There a weight of 0
    /// can't be told from a missing one and leaves plum at 4, while the nullable sweet value of 0
    /// is applied. The fourth case starts from the second baseline, so fig has the weight 1 of
    /// date.
    /// </summary>
    [Theory]
    [InlineData("", "fig3 kiwi5 plum4")]
    [InlineData("""{"baseline":"1","fruits":[{"id":2,"weight":9},{"id":1}]}""", "kiwi9 plum4")]
    [InlineData("""{"baseline":"1","fruits":[{"id":2,"taste":{"sour":2}},{"id":1,"taste":{}},{"id":3,"weight":0,"taste":{"sweet":0}}]}""", "fig3 kiwi5:/2 plum4:0/")]
    [InlineData("""{"baseline":"2","fruits":[{"id":1,"name":"fig"}]}""", "fig1 lime2")]
    // Each of the following tables logs one error and leaves the shipped table unchanged.
    [InlineData("""{"baseline":"1","fruits":[{"id":2,"weight":9},{"id":7,"weight":1}]}""", "fig3 kiwi5 plum4", true)]
    [InlineData("""{"baseline":"1","fruits":[{"id":"2","weight":9}]}""", "fig3 kiwi5 plum4", true)]
    [InlineData("""{"baseline":"9","fruits":[{"id":1}]}""", "fig3 kiwi5 plum4", true)]
    [InlineData("""{"baseline":"3","fruits":[{"id":1}]}""", "fig3 kiwi5 plum4", true)]
    [InlineData("""{"baseline":"../fruits/2","fruits":[{"id":1}]}""", "fig3 kiwi5 plum4", true)]
    [InlineData("{ what", "fig3 kiwi5 plum4", true)]
    [InlineData(" ", "fig3 kiwi5 plum4", true)]
    [InlineData("null", "fig3 kiwi5 plum4", true)]
    [InlineData("""{"baseline":"1","fruits":[{"id":3}],"crates":[{"id":1,"size":2}]}""", "fig3 kiwi5 plum4", true)]
    public void A_remote_change_is_merged_into_its_baseline_unless_it_is_invalid(string remote, string expected, bool isBroken = false)
    {
        using var log = new ErrorLog();
        using var world = new ConfigWorld();
        world.Ship("Data/Fruits", ShippedTable);
        world.Store("config_baselines/fruits/2.json", SecondBaseline);
        // Baseline 3 exists but isn't valid JSON, whereas baseline 9 is never stored. Both must
        // lead back to the shipped table.
        world.Store("config_baselines/fruits/3.json", "[ half a fi");
        world.Serve(("fruits", remote));
        world.Load(Fruits.Instance);
        // A change is applied completely or not at all. In the case with the unknown id 7, the
        // valid new weight of kiwi is dropped too.
        Assert.Equal(expected, Fruits.Instance.Text);
        Assert.Equal(isBroken ? 1 : 0, log.Errors.Count);
        // A bad remote table is recorded as harmless, because the game can go on with the shipped
        // one.
        Assert.Equal(isBroken ? 1 : 0, world.Exceptions.HarmlessExceptions.Count);
        Assert.Empty(world.Exceptions.StoredExceptions);
    }

    [Fact]
    public async Task A_downloaded_baseline_is_reused_from_the_cache()
    {
        using var world = new ConfigWorld();
        world.Ship("Data/Fruits", ShippedTable);
        world.Store("config_baselines/fruits/2.json", SecondBaseline);
        world.Serve(("fruits", """{"baseline":"2","fruits":[{"id":1,"name":"fig"}]}"""));
        world.Load(Fruits.Instance);
        // The shipped table is baseline 1, but the remote change names 2.
        Assert.False(Fruits.Instance.IsBakedBaselineDataUpToDate);

        // From now on a download would give text that can't be parsed, so the next step succeeds
        // only with the cached copy.
        world.Store("config_baselines/fruits/2.json", "gone");
        // The table is already initialized, so it has to be forced to load again.
        await Fruits.Instance.Initialize(force: true);
        Assert.Equal("fig1 lime2", Fruits.Instance.Text);
        // The cache holds the baseline as downloaded, with "date" and not the merged "fig", so
        // that later changes can be applied to it afresh.
        Assert.Equal(SecondBaseline, File.ReadAllText(world.CacheOf("fruits")));
    }

    [Fact]
    public async Task Without_the_cloud_the_last_remote_values_are_used()
    {
        using var world = new ConfigWorld();
        world.Ship("Data/Fruits", ShippedTable);
        // No table in this test reads "other", so it shows that raw values are kept whether or not
        // a table uses them.
        world.Serve(("fruits", """{"baseline":"1","fruits":[{"id":2}]}"""), ("other", "7"));
        world.Load(Fruits.Instance);

        world.Cloud.IsOffline = true;
        var nextManager = new RemoteConfigManager();
        nextManager.ResolveDependencies(world.Registry.Resolver);
        // The status reports the failed fetch, yet the values from the last successful one are
        // available.
        Assert.Equal(LastFetchStatus.Failure, await nextManager.Initialize());
        Assert.Equal("7", nextManager.GetValue("other"));
        Assert.Equal(world.Registry.GetService<RemoteConfigManager>()!.GetValue("fruits"), nextManager.GetValue("fruits"));
    }

    [Fact]
    public async Task Late_remote_values_take_effect_at_the_next_start()
    {
        using var world = new ConfigWorld(downloadTimeout: TimeSpan.FromMilliseconds(20));
        world.Serve(("other", "7"));
        // The answer takes 300 ms but the manager waits for 20, so the values arrive after it has
        // given up.
        world.Cloud.Delay = TimeSpan.FromMilliseconds(300);
        world.Load();
        var currentManager = world.Registry.GetService<RemoteConfigManager>()!;
        // Initialization has finished without the values. The loop below waits until the late
        // download has been written to the file.
        Assert.Equal(LastFetchStatus.Failure, await currentManager.Initialize());
        while (world.Registry.GetService<ConfigFiles>()!.LastRemoteValues!.Read().Text == null) await Task.Delay(20, TestContext.Current.CancellationToken);

        // With no time to wait for a download, this manager has to take its values from the file.
        var nextManager = new RemoteConfigManager(TimeSpan.Zero);
        nextManager.ResolveDependencies(world.Registry.Resolver);
        await nextManager.Initialize();
        // The running manager keeps its empty value even though the file now has a newer one, so
        // settings don't change in the middle of a session.
        Assert.Equal("", currentManager.GetValue("other"));
        Assert.Equal("7", nextManager.GetValue("other"));
    }

    [Fact]
    public void Remote_values_arrive_while_the_main_thread_is_busy()
    {
        using var host = new HeadlessHost();
        using var world = new ConfigWorld();
        world.Serve(("other", "7"));
        // Resolves the services without Load, because Load would fetch the values before the main
        // thread is blocked.
        world.Registry.ResolveServiceDependencies(null);
        // The spin wait holds the host's thread until the file appears. If a part of the download
        // had to continue on that thread, it could not run and the wait would end with false.
        host.Do(() =>
        {
            world.Registry.GetService<RemoteConfigManager>()!.Initialize();
            Assert.True(SpinWait.SpinUntil(() => world.Registry.GetService<ConfigFiles>()!.LastRemoteValues!.Read().Text != null, TimeSpan.FromSeconds(9)));
        });
    }

    /// <summary>
    /// Each case breaks one table, through a null or empty list, a missing field or a number out of
    /// range. The rejected table must be reported once and leave usable data behind.
    /// </summary>
    [Theory]
    [InlineData("hintmove", "{\"levels\":null}")]
    [InlineData("hintmove", "{\"levels\":[]}")]
    [InlineData("botnames", "{\"botNames\":null}")]
    [InlineData("botnames", "{\"botNames\":[\"Ada\",null]}")]
    [InlineData("botCurves", "{\"curves\":[{\"id\":\"a\",\"duration\":5}]}")]
    [InlineData("sagalives", "{\"livesRegenTimeInSeconds\":0}")]
    [InlineData("features", "{}")]
    [InlineData("features", "{\"featuresFlags\":[{\"id\":\"sagaMapUnlock\",\"enabled\":true}]}")]
    [InlineData("store", "{\"powerupBox\":null}")]
    [InlineData("store", "{\"powerupBox\":{\"minimalLevel\":10}}")]
    [InlineData("starterPack", "{\"starterPackOffers\":[{\"variantID\":\"a\",\"priceData\":null}]}")]
    [InlineData("store", "{\"cosmeticChests\":[{\"chestName\":\"cosmetic_small\",\"enabled\":true}]}")]
    [InlineData("store", "{\"jewels\":[{\"jewelReward\":0}]}")]
    [InlineData("starterPack", "{\"starterPackOffers\":[{\"variantID\":\"a\",\"offerItemsData\":[{\"type\":\"PowerUp\",\"amount\":1}]}]}")]
    [InlineData("RVMiniGame", "{\"multiplierZones\":[{\"multiplier\":-1}]}")]
    [InlineData("playWithFriends", "{\"paymentAmount\":5}")]
    [InlineData("stoneCosmetics", "{\"stoneCosmetics\":[{\"itemName\":\"skin\"}]}")]
    [InlineData("playWithFriends", "{\"roomTimeOutDurationSeconds\":120,\"joinTimeOutDurationSeconds\":30,\"roomCodeCharLimit\":5}")]
    public void Invalid_remote_tables_are_rejected(string key, string remote)
    {
        using var log = new ErrorLog();
        using var world = new ConfigWorld(ownResources: false);
        world.Serve((key, remote));
        world.Load(ConfigWorld.FindTables());
        Assert.Single(log.Errors);
        // The checks from here on run in every case, whichever table was broken, and ask for what
        // the game reads from these tables.
        Assert.NotNull(HintMoveConfig.Instance.GetLevel(1));
        Assert.Equal(3, BotNames.Instance.GetUniqueRandomNames(3).Length);
        Assert.All(BotCurves.Instance.Curves, static curve => Assert.NotEmpty(curve.Points));
        Assert.True(SagaLivesConfig.Instance.SecondsToRegenerateSagaLife > 0);
        Assert.True(FeaturesConfig.Instance.GetFeatureState("pvpEnable"));
        Assert.All(StoreConfig.Instance.Data.CosmeticChests, static chest => Assert.True(chest.CoinPrice > 0));
        Assert.NotEmpty(StoreConfig.Instance.Data.Jewels);
    }

    /// <summary>
    /// The counterpart of the test above: these parts may be null or missing. For example, a
    /// Customization item without an amount is accepted here, while a PowerUp item with just a type
    /// and an amount is rejected there.
    /// </summary>
    [Theory]
    [InlineData("store", "{\"chestBundles\":[{\"offerMessage\":null}]}")]
    [InlineData("inventoryPurchases", "{\"bundle\":null}")]
    [InlineData("chests", "{\"chests\":[{\"name\":\"a\",\"cosmeticGroups\":null}]}")]
    [InlineData("starterPack", "{\"starterPackOffers\":[{\"variantID\":\"a\",\"offerItemsData\":[{\"type\":\"InfiniteLife\",\"amount\":60},{\"type\":\"Customization\"}]}]}")]
    [InlineData("deviceData", "{\"iosData\":null}")]
    [InlineData("liveEventsSchedule", "{\"liveEventsSchedulingData\":[{\"yearlyRecurrence\":{\"months\":null}}]}")]
    public void Remote_tables_can_omit_what_the_game_does_not_need(string key, string remote)
    {
        using var log = new ErrorLog();
        using var world = new ConfigWorld(ownResources: false);
        world.Serve((key, remote));
        world.Load(ConfigWorld.FindTables());
        Assert.Empty(log.Errors);
    }

    [Fact]
    public void Players_can_still_open_chests_that_a_remote_table_omits()
    {
        using var world = new ConfigWorld(ownResources: false);
        world.Serve(("chests", "{\"chests\":[{\"name\":\"star_summer\",\"type\":\"star\"}]}"));
        // Fetched after the world is created, because its constructor resets the tables.
        var chests = ChestConfig.Instance;
        world.Load(chests);
        Assert.NotEmpty(chests.GetChestsOfType("boss"));
        Assert.NotEqual(Chest.None, chests.GetChest("firststar"));
        // Listing one star chest replaces the shipped ones when chests are chosen by type. Types
        // that the remote table leaves out, such as "boss", keep their shipped chests, and
        // "firststar" can still be found by name.
        Assert.Equal("star_summer", Assert.Single(chests.GetChestsOfType("star")).Name);
    }

    [Theory]
    [InlineData("offline")]
    [InlineData("failing")]
    [InlineData("slow")]
    public void Without_the_cloud_the_shipped_tables_are_used(string cloud)
    {
        using var log = new ErrorLog();
        // Only the slow cloud may reach the timeout, even on a busy machine.
        using var world = new ConfigWorld(downloadTimeout: TimeSpan.FromMilliseconds(cloud == "slow" ? 50 : 10_000));
        world.Cloud.IsOffline = cloud == "offline";
        world.Cloud.IsFailing = cloud == "failing";
        // The delay is far longer than the 20 seconds Load allows, so the test passes only if the
        // manager stops waiting by itself.
        if (cloud == "slow") world.Cloud.Delay = TimeSpan.FromMinutes(3);
        world.Ship("Data/Fruits", ShippedTable);
        world.Load(Fruits.Instance);
        Assert.Equal("fig3 kiwi5 plum4", Fruits.Instance.Text);
        // Running out of time isn't logged as an error, while a failed fetch is logged once.
        if (cloud == "slow") Assert.Empty(log.Errors);
        else Assert.StartsWith("Config.FetchAsync was unsuccessful", Assert.Single(log.Errors));
    }

    [Fact]
    public async Task Developers_are_warned_about_outdated_tables_until_the_scene_ends()
    {
        using var log = new ErrorLog();
        using var host = new HeadlessHost();
        using var world = new ConfigWorld();
        world.Ship("Data/Fruits", ShippedTable);
        world.Store("config_baselines/fruits/2.json", SecondBaseline);
        // The change contains no rows. Naming another baseline than the shipped one is enough to
        // make the table outdated.
        world.Serve(("fruits", """{"baseline":"2"}"""));
        using var checker = new RemoteConfigChecker();
        // Registered before Load so that its dependencies are resolved there, but initialized
        // after it, when the table knows which baseline it uses.
        world.Registry.RegisterService(checker);
        world.Load(Fruits.Instance);
        await checker.Initialize();
        var manager = new DebugScreenManager();

        host.Stage.Scenes.Show("Debug", new Stagenode("Logger") { new Logger(), new GuiHost(), manager, new DebugScreenLogger() });
        host.Step();
        // The warning also makes the debug screen open by itself.
        Assert.True(manager.IsVisibleOnStart);
        Assert.Equal(["Remote Config: Fruits baseline is not up to date!"], log.Errors);

        // After this the second scene must not repeat the warning, so the log still has one entry.
        // The using declaration disposes the checker again at the end, so Dispose has to allow a
        // second call.
        checker.Dispose();
        host.Stage.Scenes.Show("Debug", new Stagenode("Logger") { new DebugScreenLogger { Manager = manager } });
        host.Step();
        Assert.Single(log.Errors);
    }

    [Fact]
    public void A_remote_feature_table_replaces_the_shipped_one_completely()
    {
        using var log = new ErrorLog();
        using var world = new ConfigWorld();
        world.Ship("Data/Features", """{"featuresFlags":[{"id":"old","enabled":true}]}""");
        // The list covers a duplicate and missing fields. "sagaMapUnlock" is included with a
        // number because a table that has the entry without one is rejected.
        world.Serve(("features", """
            {"featuresFlags":[{"id":"sagaMapUnlock","number":3},{"id":"a","enabled":true,"number":7},{"id":"b"},{"id":"a","enabled":false}]}
            """));
        world.Load(FeaturesConfig.Instance);
        var features = FeaturesConfig.Instance;
        Assert.True(features.GetFeatureState("a"));
        Assert.Equal(7, features.GetFeatureNumber("a"));
        Assert.False(features.GetFeatureState("b"));
        // A feature without a number gets the largest int, and one without "enabled" is off.
        Assert.Equal(int.MaxValue, features.GetFeatureNumber("b"));
        // The shipped feature is gone, and asking for it logs the second of the errors expected
        // below.
        Assert.False(features.GetFeatureState("old"));
        Assert.Equal(["[FeaturesConfig] 'a' is listed twice; using the first entry", "Feature is not registered: old"], log.Errors);
    }

    /// <summary>
    /// Parts are compared as numbers, so 1.10 is above 1.4.2. A missing part ranks below 0 in
    /// Version, which puts 1.4 below 1.4.0. A minimum that is empty or can't be parsed rejects
    /// nobody.
    /// </summary>
    [Theory]
    [InlineData("1.4.2", "1.4.2", true)]
    [InlineData("1.4.2", "1.10", false)]
    [InlineData("1.4", "1.4.0", false)]
    [InlineData("2.0", "1.9.9.9", true)]
    [InlineData("1.0", "", true)]
    [InlineData("1.0", "1.x", true)]
    public async Task Only_versions_below_the_minimum_are_rejected(string version, string minimal, bool isViable)
    {
        using var world = new ConfigWorld();
        world.Ship("Data/Features", $$"""{"featuresFlags":[{"id":"a"}],"minimalVersion":"{{minimal}}"}""");
        var checker = new VersionCheckerService(Version.Parse(version));
        world.Registry.RegisterService<IFeaturesConfigProvider>(FeaturesConfig.Instance);
        world.Registry.RegisterService(checker);
        // Load isn't called, so the checker has to obtain the minimum version without the configs
        // initializer having run.
        world.Registry.ResolveServiceDependencies(null);
        Assert.Equal(isViable, await checker.Initialize());
    }
}
