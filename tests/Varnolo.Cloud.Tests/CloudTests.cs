/*
 * Tests what a cloud must do with documents, permissions, transactions, listeners, settings, gifts
 * and leaderboards, leaving the kind of cloud to derived classes, which supply Open, Database and
 * CloseDatabase. xUnit creates a new instance for each test case, so each gets its own folder,
 * clouds and conditions, and Dispose takes them down. A test normally calls Connect for one or
 * more accounts and works through their Documents, where permissions apply, while Database
 * prepares or damages data directly. Refusal turns an expected error into a value that can be
 * compared.
 */
using System.Text;
using Newtonsoft.Json;
using Varnolo.Match.Duels;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Online.Cloud.Remote;
using Varnolo.Online.Referee;

namespace Varnolo.Tests.Online;

/// <summary>The behaviour required of every cloud, wherever it runs and however games connect to it.</summary>
public abstract partial class CloudTests : IDisposable
{
    private protected sealed class Card
    {
        public string Name { get; set; } = "";
        public int Trophies { get; set; }
        public List<string> Wares { get; set; } = [];
        public DateTime Since { get; set; } = DateTime.UnixEpoch;
    }

    private protected static readonly CloudPath Saves = CloudPath.Of(FirestoreConstants.UserSavesCollectionName);

    private protected static CancellationToken Stop => TestContext.Current.CancellationToken;

    private protected readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    /// <summary>
    /// Kept in the order of connecting, which the match tests rely on when they pick a cloud by
    /// index.
    /// </summary>
    private readonly List<ICloud> _clouds = [];
    private protected readonly CloudConditions _conditions = new();

    /// <summary>
    /// The order matters: players use the clouds, so they go first, and the folder goes last, when
    /// its files should no longer be open. The cast means that Open must return clouds that are
    /// disposable too, or Dispose throws.
    /// </summary>
    public void Dispose()
    {
        _players.ForEach(static player => player.Dispose());
        _clouds.ForEach(static cloud => ((IDisposable)cloud).Dispose());
        CloseDatabase();
        TestFolder.Delete(_folder);
    }

    /// <summary>
    /// Returns a cloud that isn't signed in yet; Connect does that. It must allow several
    /// connections to one account, as the listener test opens two for anna.
    /// </summary>
    private protected abstract ICloud Open(string account);

    /// <summary>Direct access to the database, without any permission checks.</summary>
    private protected abstract ICloudDatabase Database { get; }

    private protected abstract void CloseDatabase();

    /// <summary>Makes the database fail as it does on a full disk.</summary>
    private protected virtual int FillDisk(CloudSession session) =>
        session.Execute("PRAGMA max_page_count = 1") + session.Execute("CREATE TABLE room AS SELECT zeroblob(100000)");

    private protected async Task<ICloud> Connect(string account)
    {
        var cloud = Open(account);
        // Added before signing in, so that Dispose also reaches a cloud whose sign-in fails.
        _clouds.Add(cloud);
        await Wait.UntilSuccessful(() => cloud.Account.SignInAnonymously(Stop));
        return cloud;
    }

    /// <summary>
    /// Gives null if the work succeeds and the code of a CloudException if it fails. Other
    /// exceptions pass through and fail the test, so an unexpected error can't be taken for a
    /// refusal.
    /// </summary>
    internal static async Task<CloudError?> Refusal(Task work)
    {
        try
        {
            await work;
            return null;
        }
        catch (CloudException exception)
        {
            return exception.Code;
        }
    }

    /// <summary>Games retry a change if the cloud is unavailable, but undo it if the cloud rejects it.</summary>
    [Fact]
    public async Task A_cloud_with_a_full_disk_is_unavailable() =>
        Assert.Equal(CloudError.Unavailable, await Refusal(Database.Run(FillDisk)));

    [Fact]
    public async Task Every_type_of_value_can_be_stored_and_read_back()
    {
        var time = new Timestamp(-62135596800, 123456700);
        // These values are easily confused in storage: 5L must not come back as 5.0, nor a text
        // that looks like a time as a time, and map keys may contain a slash, quotes or an at
        // sign.
        var fields = new Dictionary<string, object?>
        {
            ["whole"] = 5L, ["double"] = 5.0, ["large"] = long.MinValue, ["endless"] = double.NegativeInfinity, ["none"] = null, ["flag"] = true,
            ["time"] = time,
            ["text"] = "2026-01-02T03:04:05Z", ["list"] = new List<object?> { 1L, "2", null },
            ["map"] = new Dictionary<string, object?> { ["@time"] = "no time", ["a/b \"c\""] = 1.5 },
        };
        var store = (await Connect("anna")).Documents;
        // The slashes and dots belong to a single ID and must not be resolved like a file path. No
        // account owns this save yet, so anna may create it.
        var path = CloudPath.Of("user_saves", "a/../b");
        await store.Set(path, fields);
        var document = await store.Read(path, Stop);
        Assert.Equal(fields, document.Fields);
        Assert.True(document.TryGet("none", out _));
        Assert.False(document.TryGet("missing", out _));
        Assert.Equal("a/../b", document.Id);
    }

    [Fact]
    public async Task Writes_are_atomic_and_only_Set_replaces_the_whole_document()
    {
        var store = (await Connect("anna")).Documents;
        var path = Saves.Child("anna");
        // Update needs an existing document, whereas the Merge below creates it.
        Assert.Equal(CloudError.NotFound, await Refusal(store.Update(path, new { a = 1 })));
        await store.Merge(path, new { a = 1, map = new { x = 1, y = 2 } });
        await store.Merge(path, new { b = 2 });
        // A dotted key reaches into the map, so x becomes 3 and y stays 2. ServerTime.Now is
        // stored as a timestamp, checked below to be within a minute of this machine's clock.
        await store.Update(path, new Dictionary<string, object?> { ["map.x"] = 3, ["at"] = ServerTime.Now });
        var document = await store.Read(path, Stop);
        Assert.Equal([1L, 2L, 3L, 2L], ((string[])["a", "b", "map.x", "map.y"]).Select(field => document.TryGet<long>(field, out var value) ? value : -1));
        Assert.True(document.TryGet<Timestamp>("at", out var at) && Math.Abs((at.ToDateTime() - DateTime.UtcNow).TotalMinutes) < 1);

        // The delete comes first and the forbidden write second. If writes were carried out one by
        // one, the document would already be gone when the second is refused.
        Assert.Equal(
            CloudError.PermissionDenied,
            await Refusal(store.Write([DocumentWrite.Delete(path), DocumentWrite.Set(CloudPath.Of("elsewhere", "x"), new { })], Stop)));
        Assert.True((await store.Read(path, Stop)).Exists);
        await store.Set(path, new { c = 3 });
        Assert.Equal(["c"], (await store.Read(path, Stop)).Fields!.Keys);
    }

    [Fact]
    public async Task Players_receive_the_operators_settings_files_and_gifts()
    {
        var anna = await Connect("anna");
        var player = anna.Account.CurrentUser!.Id;
        var admin = new CloudAdmin(Database);
        foreach (var text in (string[])["old", "new"])
        {
            await admin.SetRemoteValue("features", text);
            await admin.PutFile("baseline", Encoding.UTF8.GetBytes(text));
        }
        Assert.Equal("new", (await anna.FetchRemoteValues(Stop))["features"]);
        var file = Path.Combine(_folder, "baseline");
        await anna.Download("baseline", file, Stop);
        Assert.Equal("new", await File.ReadAllTextAsync(file, Stop));

        // None is lost if several arrive at once.
        await Task.WhenAll(Enumerable.Range(0, 8).Select(_ => admin.Give(player, new("Currency", "gem", 5))));
        // Gifts gather in one list in one document. If two gifts started from the same old list,
        // one would overwrite the other, and fewer than eight would remain.
        var gifts = await anna.Documents.Read(CloudPath.Of(FirestoreConstants.PlayerRewardsCollectionName, player), Stop);
        Assert.True(gifts.TryGet<IReadOnlyList<object?>>("Rewards", out var waiting));
        Assert.Equal(8, waiting.Count);
    }

    [Fact]
    public async Task A_player_who_has_lost_their_machine_gets_their_save_and_trophies_back()
    {
        var oldMachine = await Connect("anna");
        var newMachine = await Connect("anna2");
        var (oldId, newId) = (oldMachine.Account.CurrentUser!.Id, newMachine.Account.CurrentUser!.Id);
        await oldMachine.Documents.Set(Saves.Child(oldId), new { playerId = oldId, level = 60, multiplayerProfile = new Card { Name = "Anna" } });
        await newMachine.Documents.Set(Saves.Child(newId), new { level = 1, multiplayerProfile = new Card { Name = "" } });
        // The saved card says 0 trophies; these 1500 exist only in the card table, and the
        // exchange must carry them along too.
        await Database.Run(session => new CardTable(session).AddTrophies(oldId, 1500));
        var admin = new CloudAdmin(Database);
        await admin.Give(oldId, new("Currency", "gem", 5));
        Assert.False(await admin.ExchangeSaves(newId, "unknown"));
        Assert.True(await admin.ExchangeSaves(newId, oldId));
        var save = (await newMachine.Documents.Read(Saves.Child(newId), Stop)).Fields!;
        // The playerId inside the save is rewritten to the new ID, while the level of 60 comes
        // over unchanged.
        Assert.Equal((newId, 60L), (save["playerId"], save["level"]));
        Assert.Equal(1500, await Database.Run(session => new CardTable(session).GetTrophies(newId)));
        // The saves trade places: the old ID now holds the new machine's level 1.
        Assert.Equal(1L, (await oldMachine.Documents.Read(Saves.Child(oldId), Stop)).Fields!["level"]);
        Assert.True((await newMachine.Documents.Read(CloudPath.Of(FirestoreConstants.PlayerRewardsCollectionName, newId), Stop)).Exists);
    }

    [Fact]
    public async Task Only_the_public_profile_in_a_save_is_visible_to_other_players()
    {
        var anna = (await Connect("anna")).Documents;
        var bert = (await Connect("bert")).Documents;
        foreach (var (name, trophies) in ((string, int)[])[("low", 10), ("top", 300), ("mid", 200)])
            await anna.Set(Saves.Child(name), new { WalletData = "secret", multiplayerProfile = new Card { Name = name, Trophies = trophies } });
        await anna.Set(Saves.Child("odd"), new { multiplayerProfile = new { Trophies = "999" } });
        await anna.Set(Saves.Child("new"), new { multiplayerProfile = new Card { Name = "", Trophies = 250 } });

        var query = new DocumentQuery(Saves).Where("multiplayerProfile.Trophies", Comparison.Greater, 10).OrderByDescending("multiplayerProfile.Trophies");
        // Generated players may turn up as well; keeping three-letter IDs drops longer ones. As
        // odd and new have three letters too, only the query can have left them out.
        var found = (await bert.Find(query, Stop)).Where(static document => document.Id.Length == 3);
        Assert.Equal(["top", "mid"], found.Select(document => document.Id));
        Assert.All([.. found, await bert.Read(Saves.Child("low"), Stop)], document => Assert.Equal(["multiplayerProfile"], document.Fields!.Keys));
        // A filter on a private field is refused rather than answered, since even the number of
        // hits would tell bert what the wallet holds.
        Assert.Equal(CloudError.PermissionDenied, await Refusal(bert.Find(new DocumentQuery(Saves).Where("WalletData", Comparison.Equal, "secret"), Stop)));
        Assert.Equal(CloudError.PermissionDenied, await Refusal(bert.Merge(Saves.Child("top"), new { WalletData = "mine" })));
    }

    /// <summary>The cloud reads the league table whenever a card is saved or a duel ends.</summary>
    [Theory]
    [InlineData("""{"leagues":[{"league":1},null],"leagueDifferenceTrophiesWonOrLost":[{"leagueTrophiesDifference":0}]}""")]
    [InlineData("""{"leagues":[{"league":1,"maxTrophies":-1}],"leagueDifferenceTrophiesWonOrLost":[{"leagueTrophiesDifference":0}]}""")]
    public async Task Players_can_save_even_if_the_league_table_is_damaged(string table)
    {
        // Written straight into the table that holds the remote values, so the damaged text is in
        // place before the save makes the cloud read it.
        await Database.Run(session => session.Execute("INSERT INTO remote_values (key, text) VALUES ('leagues', $0)", table));
        var anna = (await Connect("anna")).Documents;
        Assert.Null(await Refusal(anna.Set(Saves.Child("anna"), new { multiplayerProfile = new Card { Name = "Anna", Trophies = 40 } })));
    }

    [Fact]
    public async Task Players_cannot_overwrite_generated_players_or_add_more()
    {
        var anna = (await Connect("anna")).Documents;
        await anna.Set(Saves.Child("anna"), new { multiplayerProfile = new { Name = "anna", CountryName = "Nowhere at all" } });
        // Anna has no trophies, so the card at the top of the list is taken to be a generated
        // player.
        var cards = await anna.Find(new DocumentQuery(Saves).OrderByDescending("multiplayerProfile.Trophies"), Stop);
        Assert.Equal(CloudError.PermissionDenied, await Refusal(anna.Set(cards[0].Path, new { multiplayerProfile = new { Name = "anna" } })));
        Assert.Equal(1, await anna.Count(new DocumentQuery(Saves).Where("multiplayerProfile.CountryName", Comparison.Equal, "Nowhere at all"), Stop));

        // Each country's leaderboard contains generated players. Changing countries must not add any to the world leaderboard.
        var world = await anna.Count(new(Saves), Stop);
        // At least 2 cards means that generated players have joined anna. The second name begins
        // with a letter outside ASCII, which must match between card and query.
        foreach (var country in (string[])["Kenya", "\u00C5land Islands"])
        {
            await anna.Set(Saves.Child("anna"), new { multiplayerProfile = new { Name = "anna", CountryName = country } });
            Assert.InRange(await anna.Count(new DocumentQuery(Saves).Where("multiplayerProfile.CountryName", Comparison.Equal, country), Stop), 2, 100);
        }
        Assert.Equal(world, await anna.Count(new(Saves), Stop));
    }

    [Fact]
    public async Task Real_players_replace_generated_ones_the_next_day()
    {
        var anna = (await Connect("anna")).Documents;
        var kenyans = new DocumentQuery(Saves).Where("multiplayerProfile.CountryName", Comparison.Equal, "Kenya");
        foreach (var name in (string[])["anna", "bert", "carl"])
            await anna.Set(Saves.Child(name), new { multiplayerProfile = new { Name = name, CountryName = "Kenya" } });
        // The board was filled when anna, the first, saved. She took one of its InCountry places,
        // and bert and carl came on top, hence 2 extra.
        Assert.Equal(GeneratedPlayers.InCountry + 2, await anna.Count(kenyans, Stop));

        // Making the boards a day older stands in for waiting until tomorrow. Renewal happens with
        // the next save, after which the three real players take three of the InCountry places.
        await Database.Run(static session => session.Execute("UPDATE generated_boards SET day = day - 1"));
        await anna.Set(Saves.Child("anna"), new { multiplayerProfile = new { Name = "anna", CountryName = "Kenya" } });
        Assert.Equal(GeneratedPlayers.InCountry, await anna.Count(kenyans, Stop));
    }

    [Fact]
    public async Task Data_nested_too_deeply_is_rejected()
    {
        var anna = (await Connect("anna")).Documents;
        var save = Saves.Child("anna");
        // Update would answer NotFound without this save, which would hide the check on depth.
        await anna.Set(save, new { multiplayerProfile = new { Name = "anna" } });
        var deepField = string.Join('.', Enumerable.Repeat("a", 100_000));
        // Depth can come from a field name to change, a field name to sort by or a nested value,
        // and each is refused in the same way.
        Assert.Equal([CloudError.InvalidArgument, CloudError.InvalidArgument, CloudError.InvalidArgument], [
            await Refusal(anna.Update(save, new Dictionary<string, object?> { [deepField] = 1 })),
            await Refusal(anna.Find(new DocumentQuery(CloudPath.Of("user_sessions", "anna", "sessions")).OrderBy(deepField), Stop)),
            await Refusal(anna.Merge(save, new { multiplayerProfile = Nest(40) })),
        ]);
        // Several small changes can't nest data too deeply either.
        CloudError? refusal = null;
        // Each round sets a value of depth levels at a path of depth names: at 5 they add up to 10
        // levels, at 20 to 40. The loop ends with the first refusal; without one up to 55, refusal
        // stays null and the test fails.
        for (var depth = 5; refusal == null && depth < 60; depth += 5)
            refusal = await Refusal(anna.Update(save, new Dictionary<string, object?> { [string.Join('.', Enumerable.Repeat("a", depth))] = Nest(depth) }));
        Assert.Equal(CloudError.InvalidArgument, refusal);
        Assert.True((await anna.Read(save, Stop)).Exists);
    }

    [Fact]
    public async Task An_unreadable_public_profile_does_not_hide_the_others()
    {
        var anna = (await Connect("anna")).Documents;
        await anna.Set(Saves.Child("good"), new { multiplayerProfile = new { Name = "good", Trophies = 700 } });
        await anna.Set(Saves.Child("bad"), new { multiplayerProfile = new { Name = "bad", Trophies = 700 } });
        var deep = JsonConvert.SerializeObject(Nest(60));
        // The cloud would reject such a profile, so it has to be put into the table directly.
        await Database.Run(session => session.Execute("UPDATE cards SET card = $0 WHERE player = 'bad'", deep));
        var found = await anna.Find(new DocumentQuery(Saves).OrderByDescending("multiplayerProfile.Trophies").Take(1000), Stop);
        Assert.Equal(["good"], found.Select(static card => card.Id).Intersect(["good", "bad"]));
    }

    [Fact]
    public async Task Unexpected_data_in_queue_entries_and_moves_is_not_stored()
    {
        var anna = (await Connect("anna")).Documents;
        var longText = new string('x', 100_000);
        var entry = CloudPath.Of("match_queue", "anna");
        await anna.Set(entry, new { level = longText, room_code = "", extra = longText });
        // Neither the wrong type in level nor the unknown field may leave a trace of the long
        // text.
        Assert.DoesNotContain("xx", JsonConvert.SerializeObject((await anna.Read(entry, Stop)).Fields));
        var bert = (await Connect("bert")).Documents;
        // Bert's entry completes the pair, so the match can be read right away, without waiting.
        await bert.Set(CloudPath.Of("match_queue", "bert"), new { level = 5, room_code = "" });
        Assert.True((await anna.Read(CloudPath.Of("player_matches", "anna"), Stop)).TryGet<string>("Match.id", out var match));
        await SetStartingPlayer(match, "anna");
        var terms = DuelDocument.ReadTerms(await anna.Read(DuelDocument.GetPath(match), Stop));
        // Both players announce their presence before the first move is made, which must be
        // anna's, as she starts.
        await anna.Write([DuelDocument.CreatePresenceWrite(terms, "anna")], Stop);
        await bert.Write([DuelDocument.CreatePresenceWrite(terms, "bert")], Stop);

        Assert.Equal(CloudError.InvalidArgument, await Refusal(Sow(unusedBoost: longText)));
        await Sow(unusedBoost: "short");
        // Move 0 is recorded under the ID 000. It's accepted with the needless boost, but the
        // boost must be gone from the stored text.
        Assert.True((await anna.Read(DuelDocument.GetRecordPath(match).Child("000"), Stop)).TryGet<string>("moveData", out var sow));
        Assert.DoesNotContain("short", sow);

        // Moves without a boost shouldn't name one.
        Task Sow(string unusedBoost)
        {
            var action = new DuelAction { Kind = DuelActionKind.Sow, Player = "anna", Boost = unusedBoost };
            return anna.Write([DuelDocument.CreateActionWrite(match, "anna", 0, action)], Stop);
        }
    }

    [Fact]
    public async Task Only_the_newest_sessions_are_kept()
    {
        var collection = CloudPath.Of("user_sessions", "anna", "sessions");
        // Documents that are written together have the same version.
        foreach (var names in (string[][])[["0", "1", "2"], ["3"]])
            await Database.Run(session =>
            {
                // After 0, 1 and 2 only 1 and 2 are left, and 3 then pushes out 1. The first three
                // share a version, so it can't decide which of them is oldest.
                foreach (var name in names)
                {
                    new DocumentTable(session).Write(DocumentWrite.Set(collection.Child(name), new { }));
                    new DocumentTable(session).KeepNewest(collection, 2);
                }
                return true;
            });
        Assert.Equal(["2", "3"], (await Database.Run(session => new DocumentTable(session).ReadSince(collection, 0))).Select(static session => session.Id));
        var anna = (await Connect("anna")).Documents;
        Assert.Equal(CloudError.InvalidArgument, await Refusal(anna.Set(collection.Child("5"), new { x = new string('x', 10_000) })));
    }

    /// <summary>
    /// Nest(2) gives a map in a map, {a: {a: 1}}, and Nest(0) the bare number 1.
    /// </summary>
    private static object Nest(int levels) => levels == 0 ? 1L : new Dictionary<string, object?> { ["a"] = Nest(levels - 1) };

    [Fact]
    public async Task Strangers_can_neither_probe_documents_nor_take_over_accounts()
    {
        var anna = await Connect("anna");
        var bert = await Connect("bert");
        var entry = CloudPath.Of("match_queue", anna.Account.CurrentUser!.Id);
        // The entry is missing in the first round and exists in the second. The same refusal in
        // both keeps bert from learning which is the case.
        for (var i = 0; i < 2; i++)
        {
            Assert.Equal(CloudError.PermissionDenied, await Refusal(((DocumentStore)bert.Documents).TryWrite([(entry, 0)], [], Stop)));
            await anna.Documents.Set(entry, new { room_code = "" });
        }
        // The embedded cloud accepts account IDs, because players who started on a server keep theirs on their own machine.
        using var key = AccountKey.Create();
        // Only the embedded cloud's test class expects success; for the others, saving under an ID
        // that is an account's but not bert's must be denied.
        Assert.Equal(this is EmbeddedCloudTests ? null : CloudError.PermissionDenied, await Refusal(bert.Documents.Set(Saves.Child(key.Account), new { })));
    }

    /// <summary>
    /// Each row names a document and what anna may do with it; an empty text means nothing at all.
    /// Bert is refused in every row.
    /// </summary>
    [Theory]
    [InlineData("user_sessions/anna/sessions/1", "read, write, delete")]
    [InlineData("match_queue/anna", "read, write, delete")]
    [InlineData("player_rewards/anna", "read, delete")]
    [InlineData("active_games/m", "read")]
    [InlineData("active_games/m/Actions/h", "read")]
    [InlineData("active_games/m/anna/000", "")]
    [InlineData("tables/anna", "")]
    public async Task Private_documents_are_accessible_only_to_their_owner(string text, string ownersRights)
    {
        var anna = await Connect("anna");
        var bert = await Connect("bert");
        // Both accounts save first, so that each owns its player; an ID without an owner would
        // follow other rules.
        await anna.Documents.Set(Saves.Child("anna"), new { });
        await bert.Documents.Set(Saves.Child("bert"), new { });
        await Database.Run(session =>
        {
            // The match is written second. It names anna as a player, on which her rights below
            // active_games depend. In the row for the match itself, it replaces the document just
            // written.
            new DocumentTable(session).Write(DocumentWrite.Set(CloudPath.Parse(text), new { x = 1 }));
            new DocumentTable(session).Write(DocumentWrite.Set(CloudPath.Of("active_games", "m"), new { player1 = "somebody", player2 = "anna" }));
            return true;
        });
        var path = CloudPath.Parse(text);
        Assert.NotNull(await Refusal(bert.Documents.Read(path, Stop)));
        Assert.NotNull(await Refusal(bert.Documents.Merge(path, new { room_code = "" })));
        Assert.Equal(ownersRights.Contains("read"), await Refusal(anna.Documents.Read(path, Stop)) == null);
        Assert.Equal(ownersRights.Contains("write"), await Refusal(anna.Documents.Merge(path, new { room_code = "" })) == null);
        Assert.Equal(ownersRights.Contains("delete"), await Refusal(anna.Documents.Delete(path)) == null);
        if (text == "active_games/m")
        {
            // Anna is the second player, so she can only say about herself that she has joined.
            Assert.Null(await Refusal(anna.Documents.Update(path, new { player2Present = true })));
            Assert.Equal(CloudError.PermissionDenied, await Refusal(anna.Documents.Update(path, new { player1Present = false })));
        }
    }

    [Fact]
    public async Task A_player_without_an_owner_belongs_to_the_first_account_that_saves()
    {
        var anna = (await Connect("anna")).Documents;
        var bert = (await Connect("bert")).Documents;
        var save = Saves.Child("new");
        var present = CloudPath.Of("player_rewards", "new");
        var entry = CloudPath.Of("match_queue", "new");
        await Database.Run(session =>
        {
            new DocumentTable(session).Write(DocumentWrite.Set(present, new { }));
            return true;
        });
        // While there is no owner, accounts can only find out that a document doesn't exist.
        Assert.False((await anna.Read(entry, Stop)).Exists);
        Assert.Equal(CloudError.PermissionDenied, await Refusal(anna.Read(present, Stop)));
        Assert.Equal(CloudError.PermissionDenied, await Refusal(anna.Write([DuelDocument.CreateActionWrite("m", "new", "000", "")], Stop)));

        await anna.Set(save, new { });
        // The save made anna the owner, so the read that was refused above now succeeds.
        Assert.True((await anna.Read(present, Stop)).Exists);
        // Now that the player has an owner, bert doesn't even learn that the entry is missing, as
        // anna did before.
        Assert.Equal(CloudError.PermissionDenied, await Refusal(bert.Read(entry, Stop)));
        Assert.Equal(CloudError.PermissionDenied, await Refusal(bert.Set(save, new { })));
    }

    [Fact]
    public async Task A_transaction_is_retried_after_a_conflicting_write()
    {
        var store = (await Connect("anna")).Documents;
        var path = Saves.Child("anna");
        await store.Set(path, new { count = 0 });
        // If two runs read 0, both would write 1. The one that comes second must be run again with
        // a fresh count, so the function may run more than once and must depend only on what it
        // reads.
        Task Count() => store.RunTransaction(async transaction =>
        {
            (await transaction.Read(path)).TryGet<long>("count", out var count);
            transaction.Write(DocumentWrite.Merge(path, new { count = count + 1 }));
            return true;
        });
        await Task.WhenAll(Count(), Count(), Count());
        Assert.True((await store.Read(path, Stop)).TryGet<long>("count", out var count));
        Assert.Equal(3, count);
    }

    [Fact]
    public async Task Listeners_get_the_current_document_and_all_later_changes()
    {
        // Two connections to one account show that a change reaches the listener from elsewhere,
        // not just from its own cloud.
        var listeningCloud = await Connect("anna");
        var writingCloud = await Connect("anna");
        var updates = new System.Collections.Concurrent.BlockingCollection<bool>();
        using (listeningCloud.Documents.Listen(Saves.Child("anna"), document => updates.Add(document.Exists)))
        {
            // The first update reports the current state, here a document that doesn't exist,
            // before anything is written.
            Assert.True(updates.TryTake(out var exists, 5000, Stop) && !exists);
            await writingCloud.Documents.Set(Saves.Child("anna"), new { });
            Assert.True(updates.TryTake(out exists, 5000, Stop) && exists);
        }
        await writingCloud.Documents.Delete(Saves.Child("anna"));
        // Half a second of silence shows that disposing the listener has ended its updates.
        Assert.False(updates.TryTake(out _, 500, Stop));
    }
}
