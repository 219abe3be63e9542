/*
 * Validates the configuration tables that ship with the game: that they load without errors, have
 * no unknown fields, refer only to existing items, and have rows that remote changes can address.
 * Most tests gather readable descriptions of all faults and assert that there are none, so one run
 * shows everything that needs correcting. Tests that read a table through its static Instance
 * property load all tables into a ConfigWorld first. FindInvalidRows holds the rules for single
 * tables and passes each through Check, which also finds repeated names and tables with too few
 * rows.
 */
using System.Reflection;
using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Economy.Chests;
using Varnolo.Economy.Offers;
using Varnolo.LiveOps.Offers;
using Varnolo.LiveOps.Schedule;
using Varnolo.LiveOps.Streaks;
using Varnolo.LiveOps.Tournaments;
using Varnolo.Match.Ai.Filters;
using Varnolo.Match.Ai.Profiles;
using Varnolo.Match.Online;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Levels;
using Varnolo.Players.Powerups;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Parts;

namespace Varnolo.Tests.Config;

public class ShippedTablesTests
{
    private static readonly string[] NewerImplementations = ["boardRebuild", "levelParamRework", "walletSaveRework", "paymentsSaveRework", "newFTUE"];
    /// <summary>
    /// Each of these features has to unlock at a level from 2 to 99.
    /// </summary>
    private static readonly string[] UnlockLevels = ["sagaMapUnlock", "rankingUnlock", "pvpUnlocked", "playWithFriendsUnlock", "playerAvatarUnlock"];

    [Fact]
    public void Every_shipped_table_loads_and_has_only_valid_rows()
    {
        // The log is opened before the tables are loaded, because the assertion below needs the
        // errors from loading.
        using var log = new ErrorLog();
        using var world = new ConfigWorld(ownResources: false);
        var tables = ConfigWorld.FindTables();
        world.Load(tables);
        Assert.Empty(log.Errors);
        foreach (var table in tables.Cast<IRemoteConfigDataProvider<object>>()) TableCheck.Validate(table.Data);
        // This has to come after loading, as the rules read the static instances.
        Assert.Empty(FindInvalidRows());
    }

    /// <summary>The game ignores a misspelled field, and uses its default value.</summary>
    [Fact]
    public void Tables_have_only_fields_that_the_game_knows()
    {
        List<string> faults = [];
        // Groups the tables by the file they read. DataPath isn't public, so it is read by
        // reflection, and renaming that property breaks this test with a null reference.
        var tables = ConfigWorld.FindTables().Cast<IRemoteConfigDataProvider<object>>().ToLookup(static table =>
            (string)table.GetType().GetProperty("DataPath", BindingFlags.Instance | BindingFlags.NonPublic)!.GetValue(table)!);
        // If several tables share a file, each of them knows only a part of it.
        foreach (var table in tables.Where(static file => file.Count() == 1))
        {
            var text = File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Resources", table.Key + ".json"));
            // The result is discarded, since only the reported errors matter. The runtime type of
            // the loaded data is used because the table is known here only as a provider of
            // object.
            JsonConvert.DeserializeObject(text, table.Single().Data.GetType(), new JsonSerializerSettings
            {
                MissingMemberHandling = MissingMemberHandling.Error,
                Error = (_, failure) =>
                {
                    faults.Add($"{table.Key}.json: {failure.ErrorContext.Error.Message}");
                    // Marking the error as handled lets the reader go on, so that one run lists
                    // all unknown fields instead of stopping at the first.
                    failure.ErrorContext.Handled = true;
                },
            });
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>Players would get nothing for an unknown ID, even if they have paid.</summary>
    [Fact]
    public void Prizes_and_offers_contain_only_existing_items()
    {
        using var world = new ConfigWorld(ownResources: false);
        world.Load(ConfigWorld.FindTables());
        var chests = ChestConfig.Instance.Data.Chests;
        var store = StoreConfig.Instance.Data;
        var popups = InventoryPurchaseConfig.Instance.Data;
        var races = StarTournamentConfigProvider.Instance.Data.StarTournamentOffers.SelectMany(static race => race.LeaderboardRewards).ToArray();
        var packs = StarterPackConfig.Instance.Data.StarterPackOffers.SelectMany(static pack => pack.OfferItemsData);
        // Groups the item IDs by their type. A lookup returns an empty sequence for a type that
        // doesn't occur, so the checks below need no special case for it.
        var items = packs.Concat(NoAdsConfigProvider.Instance.Data.NoAdsOfferData.SelectMany(static offer => offer.OfferItemsData))
            .Concat(races.SelectMany(static reward => reward.Items)).ToLookup(static item => item.Type, static item => item.Subtype);
        var streaks = StreakFusionConfigProvider.Instance.Data.StreakFusionOffers;
        var streakItems = streaks.SelectMany(static streak => streak.RewardItems).ToLookup(static item => item.RewardItemType, static item => item.Id);
        // Except removes the known IDs and also repeated ones, so an unknown ID is listed once per
        // group. Streaks, leagues, races and cosmetic offers refer to a chest by its Name, but
        // bundles by its Type. Empty or null IDs mean that there is no chest or boost and are left
        // out first. "random" isn't a real power-up, but is accepted as one.
        string[] unknown =
        [
            .. streaks.SelectMany(static streak => streak.ChestIds)
                .Concat(LeaguesConfig.Instance.Data.Leagues.Select(static league => league.RankUpChest).OfType<string>())
                .Concat(races.Select(static reward => reward.ChestId).Where(static id => id != ""))
                .Concat(store.CosmeticChests.Select(static offer => offer.ChestName))
                .Except(chests.Select(static chest => chest.Name)),
            .. store.ChestBundles.Append(popups.Bundle!).Select(static bundle => bundle.ChestType).Except(chests.Select(static chest => chest.Type)),
            .. items[StoreBundleItemType.Currency].Except(["jewel", "coin"]),
            .. items[StoreBundleItemType.PowerUp].Concat(popups.Boosts.Select(static offer => offer.BoostId)).Concat(streakItems[RewardItemType.Boost])
                .Concat(chests.Select(static chest => chest.BoostTypeOverride).Where(static id => id != ""))
                .Concat(SagaEndGameOfferConfig.Instance.Data.EndGameOffers!.Select(static offer => offer.PowerUpOffer?.Id).OfType<string>())
                .Except(BoostKind.All.Select(static boost => boost.PowerupId).Append("random")),
        ];
        Assert.True(unknown.Length == 0, $"The tables name items or chests that don't exist: {string.Join(", ", unknown)}");
    }

    /// <summary>The default values of a row would count as part of every remote change.</summary>
    [Fact]
    public void Rows_that_can_be_changed_remotely_have_no_default_values()
    {
        // Creates every concrete row type and lists its writable properties that aren't empty in a
        // new row. A value type counts as empty if it equals its own default, so 0 and false pass,
        // while true, an empty string or an empty list is reported. Row types need a parameterless
        // constructor, or creating them throws.
        var fieldsWithDefaults =
            from type in typeof(IRemoteConfig).Assembly.GetTypes()
            where type is { IsAbstract: false } && type.IsAssignableTo(typeof(IDiffableRemoteConfigDataItem))
            let row = Activator.CreateInstance(type)
            from field in type.GetProperties()
            let value = field.GetValue(row)
            where field.CanWrite && value != null && !(value is ValueType && value.Equals(Activator.CreateInstance(value.GetType())))
            select $"{type.Name}.{field.Name}";
        Assert.Empty(fieldsWithDefaults);
    }

    private static IEnumerable<string> FindInvalidRows() =>
    [
        .. Check("avatar", [AvatarConfig.Instance.Data], _ => "", row => row.ValidateData()),
        .. Check("lives", [SagaLivesConfig.Instance.Data], _ => "", row => row.ValidateData()),
        .. Check("ads", [AdParametersConfigProvider.AdParameterConfigData], _ => "", row =>
            row is { MinimumLevel: > 0, InterstitialCooldown: > 0, RewardCooldown: > 0, MaxNumberPerSession: > 0, GracePeriod: >= 0 }),
        .. Check("hint", HintMoveConfig.Instance.Data.Levels, row => row.Level, row => row is { Level: >= 1, Frequency: >= 0, Delay: > 0 }, minRows: 10),
        .. Check("bot name", BotNames.Instance.Names, name => name, name => name.Trim() == name && name.Length is > 1 and <= 12, minRows: 200),
        .. Check("bot curve", BotCurves.Instance.Curves, curve => curve.Id, curve =>
            curve is { Duration: > 0, Points.Length: >= 10 }
                && curve.Points[0] >= 0
                && curve.Points[^1] <= curve.Duration
                && curve.Points.SequenceEqual(curve.Points.Order()), minRows: 6),
        .. Check(
            "scheduled event, which needs a known type and variant, only one row, and an end after its start:",
            SchedulingConfigProvider.Instance.Data.Entries,
            row => row.VariantID,
            row => row.ConvertLiveEventType() != LiveEventType.None
                && ConfigWorld.FindTables().OfType<ILiveEventConfigProvider>().Any(table => table.GetVariantData(row.VariantID, out _))
                && !(row.SpecificDate?.EndDateTime <= row.SpecificDate?.StartDateTime),
            minRows: 13),
        .. Check(
            "star race, whose leaderboardRewards need to cover all places without a gap:",
            StarTournamentConfigProvider.Instance.Data.StarTournamentOffers,
            race => race.VariantID,
            race => race.LeaderboardRewards.Zip(race.LeaderboardRewards.Skip(1))
                .All(static rewards => rewards.First.MaxPositionInclusive + 1 == rewards.Second.MinPositionInclusive)),
        .. Check(
            "chapter",
            LevelsConfig.Instance.GetAllLevels().Select(static level => level.Chapter ?? "chapter.usual").Distinct(),
            static chapter => chapter,
            static chapter => chapter == "chapter.usual" || ChapterLook.All.ContainsKey(chapter),
            minRows: 6),
        .. Check("feature", NewerImplementations, id => id, FeaturesConfig.Instance.GetFeatureState),
        .. Check("feature", UnlockLevels, id => id, id => FeaturesConfig.Instance.GetFeatureNumber(id) is > 1 and < 100),
        .. Check(
            "minimal version",
            [FeaturesConfig.Instance.Data.MinimalVersion],
            version => version!,
            version => Version.TryParse(version, out var parsed) && parsed is { Build: >= 0, Revision: < 0 }),
        .. Check("difficulty", AIDifficultyConfig.Instance.GetAllAIDifficulties(), row => row.DifficultyId!, row =>
            row.MinBotDifficulty <= row.MaxBotDifficulty
                && row.Filters is { Count: > 0 } filters
                && filters.All(filter => filter is MoveFilterType.LegacySkillDifficulty or MoveFilterType.Random)),
        .. Check(
            "bot",
            new[] { BotProfileNames.LegacyBot, BotProfileNames.PacifistBot },
            id => id,
            id => BotProfileConfig.Instance.GetAllBotProfiles().Any(bot => bot.ProfileId == id)),
        .. ConfigWorld.FindTables().OfType<IRemoteConfigDataProvider<IDiffableRemoteConfigData>>().SelectMany(FindSharedIds),
    ];

    /// <summary>Remote changes find their row by its ID, so they would never reach the second row with the same one.</summary>
    private static IEnumerable<string> FindSharedIds(IRemoteConfigDataProvider<IDiffableRemoteConfigData> table)
    {
        // OfType skips null and every property that isn't a list of rows, so a new list in a table
        // is checked without being added here.
        var lists = table.Data.GetType().GetProperties().Select(property => property.GetValue(table.Data)).OfType<IEnumerable<IDiffableRemoteConfigDataItem>>();
        // Each list is checked on its own, so two lists of a table may use the same ID. Check's
        // default minimum of one row applies, so an empty list is reported too.
        return lists.SelectMany(rows => Check(table.ConfigTypeName, rows, row => row.Id!, row => row.Id != null));
    }

    /// <summary>Returns the rows that are invalid or share a name with another one, and the table if it has too few rows.</summary>
    private static IEnumerable<string> Check<T>(string kind, IEnumerable<T> table, Func<T, object> nameOf, Func<T, bool> isValid, int minRows = 1)
    {
        // Names are compared with Equals, so boxed numbers such as hint levels are also recognised
        // as repeated.
        var names = new HashSet<object>();
        // The name is recorded before the row is validated, so an invalid row still counts towards
        // minRows. For the names A, B, A the result names A once, for its second row.
        foreach (var row in table)
            if (!names.Add(nameOf(row)) || !isValid(row)) yield return $"{kind} {nameOf(row)}";
        // Counts different names instead of rows: three rows with two names count as two.
        if (names.Count < minRows) yield return $"{kind}: {names.Count} rows instead of at least {minRows}";
    }
}
