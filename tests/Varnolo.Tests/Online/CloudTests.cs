/*
 * Checks the embedded cloud through its clients: documents with their access rules, queries,
 * transactions and listeners, the account, the failure codes and the tree. Connect opens a
 * signed-in client, and all clients that it opens in a test work on the same database file and
 * share _conditions. They differ by account file, so two names act as two players and one name
 * used twice acts as one player in two games. Refusal turns a failed request into its code, which
 * lets a test compare permissions as plain values.
 */
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Embedded;

namespace Varnolo.Tests.Online;

public sealed class CloudTests : IDisposable
{
    /// <summary>
    /// The defaults are also expected values: a field that is missing from the stored map must
    /// leave them as they are.
    /// </summary>
    private sealed class Card
    {
        public string Name { get; set; } = "";
        public int Trophies { get; set; }
        public List<string> Wares { get; set; } = [];
        public DateTime Since { get; set; } = DateTime.UnixEpoch;
    }

    private static readonly CloudPath Saves = CloudPath.Of(FirestoreConstants.UserSavesCollectionName);

    private static CancellationToken Stop => TestContext.Current.CancellationToken;

    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    private readonly List<EmbeddedCloud> _open = [];
    private readonly CloudConditions _conditions = new();

    /// <summary>
    /// The clients are closed before the folder goes, because their database and account files are
    /// in it.
    /// </summary>
    public void Dispose()
    {
        _open.ForEach(cloud => cloud.Dispose());
        TestFolder.Delete(_folder);
    }

    /// <summary>
    /// The account file decides who signs in, so a second call with the same name continues as the
    /// same user.
    /// </summary>
    private async Task<EmbeddedCloud> Connect(string account)
    {
        var cloud = new EmbeddedCloud(Path.Combine(_folder, "cloud.db"), Path.Combine(_folder, $"{account}.json"), _conditions);
        _open.Add(cloud);
        await cloud.Account.SignInAnonymously(Stop);
        return cloud;
    }

    /// <summary>
    /// Gives null when the work succeeds, so a comparison with null asks whether it was allowed.
    /// Exceptions other than CloudException pass through and fail the test.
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

    [Fact]
    public async Task Every_kind_of_value_comes_back_as_what_it_was()
    {
        var time = new Timestamp(-62135596800, 123456700);
        var fields = new Dictionary<string, object?>
        {
            ["whole"] = 5L, ["double"] = 5.0, ["large"] = long.MinValue, ["endless"] = double.NegativeInfinity, ["none"] = null, ["flag"] = true, ["time"] = time,
            ["text"] = "2026-01-02T03:04:05Z", ["list"] = new List<object?> { 1L, "2", null }, ["map"] = new Dictionary<string, object?> { ["@time"] = "no time", ["a/b \"c\""] = 1.5 },
        };
        var store = (await Connect("anna")).Documents;
        // The slashes and dots belong to a single id. They must neither split the path nor lead to
        // another document.
        var path = CloudPath.Of("user_saves", "a/../b");
        await store.Set(path, fields);
        var document = await store.Read(path, Stop);
        Assert.Equal(fields, document.Fields);
        // A stored null counts as present, unlike a field that was never written.
        Assert.Equal((true, false), (document.TryGet("none", out _), document.TryGet("missing", out _)));
        Assert.Equal("a/../b", document.Id);
    }

    [Fact]
    public async Task Writes_differ_in_what_they_leave_and_happen_together()
    {
        var store = (await Connect("anna")).Documents;
        var path = Saves.Child("anna");
        // Update needs an existing document, whereas the Merge below creates it.
        Assert.Equal(CloudError.NotFound, await Refusal(store.Update(path, new { a = 1 })));
        await store.Merge(path, new { a = 1, map = new { x = 1, y = 2 } });
        await store.Merge(path, new { b = 2 });
        // The dotted name reaches into the map and changes x alone, so y is still 2 afterwards. In
        // the check below, -1 would mean that a field is missing.
        await store.Update(path, new Dictionary<string, object?> { ["map.x"] = 3, ["at"] = ServerTime.Now });
        var document = await store.Read(path, Stop);
        Assert.Equal([1L, 2L, 3L, 2L], ((string[])["a", "b", "map.x", "map.y"]).Select(field => document.TryGet<long>(field, out var value) ? value : -1));
        Assert.True(document.TryGet<Timestamp>("at", out var at) && Math.Abs((at.ToDateTime() - DateTime.UtcNow).TotalMinutes) < 1);

        // The deletion alone would be allowed. It must not happen here, because the second write
        // of the same batch is refused.
        Assert.Equal(CloudError.PermissionDenied, await Refusal(store.Write([DocumentWrite.Delete(path), DocumentWrite.Set(CloudPath.Of("elsewhere", "x"), new { })], Stop)));
        Assert.True((await store.Read(path, Stop)).Exists);
        await store.Set(path, new { c = 3 });
        Assert.Equal(["c"], (await store.Read(path, Stop)).Fields!.Keys);
    }

    [Fact]
    public async Task Others_see_a_players_card_and_nothing_else()
    {
        var (anna, bert) = ((await Connect("anna")).Documents, (await Connect("bert")).Documents);
        foreach (var (name, trophies) in ((string, int)[])[("low", 10), ("top", 300), ("mid", 200)])
            await anna.Set(Saves.Child(name), new { WalletData = "secret", multiplayerProfile = new Card { Name = name, Trophies = trophies } });
        // A text in place of a number must not match the numeric comparison below, however large
        // it looks.
        await anna.Set(Saves.Child("odd"), new { multiplayerProfile = new { Trophies = "999" } });

        // Greater leaves out "low", which has exactly 10. That leaves 300 and 200 in descending
        // order, fewer than the limit of 5.
        var query = new DocumentQuery(Saves).Where("multiplayerProfile.Trophies", Comparison.Greater, 10).OrderByDescending("multiplayerProfile.Trophies").Take(5);
        var found = await bert.Find(query, Stop);
        Assert.Equal(["top", "mid"], found.Select(document => document.Id));
        Assert.All([.. found, await bert.Read(Saves.Child("low"), Stop)], document => Assert.Equal(["multiplayerProfile"], document.Fields!.Keys));
        // Filtering by a hidden field is refused as well, since a match would give away its value
        // even with the field left out of the result.
        Assert.Equal(CloudError.PermissionDenied, await Refusal(bert.Find(new DocumentQuery(Saves).Where("WalletData", Comparison.Equal, "secret"), Stop)));
        Assert.Equal(CloudError.PermissionDenied, await Refusal(bert.Merge(Saves.Child("top"), new { WalletData = "mine" })));
    }

    /// <summary>
    /// The flags say in turn whether anna may read, bert may read, anna may write and bert may
    /// write.
    /// </summary>
    [Theory]
    [InlineData("user_sessions/anna/sessions/1", true, false, true, false)]
    [InlineData("match_queue/anna", true, false, true, false)]
    [InlineData("player_rewards/anna", true, false, false, false)]
    [InlineData("active_games/m", true, false, false, false)]
    [InlineData("active_games/m/Actions/h", true, false, false, false)]
    [InlineData("active_games/m/anna/000", false, false, false, false)]
    [InlineData("tables/anna", false, false, false, false)]
    public async Task Each_path_is_open_to_those_it_belongs_to(string text, bool ownerReads, bool otherReads, bool ownerWrites, bool otherWrites)
    {
        var (anna, bert) = (await Connect("anna"), await Connect("bert"));
        await anna.Documents.Set(Saves.Child("anna"), new { });
        await bert.Documents.Set(Saves.Child("bert"), new { });
        // Writes straight to the database as the server does, because several of these paths are
        // closed to both players. It's closed again before the clients make their requests.
        using (var server = new CloudDatabase(Path.Combine(_folder, "cloud.db")))
            await server.Run(session =>
            {
                new DocumentTable(session).Write(DocumentWrite.Set(CloudPath.Parse(text), new { x = 1 }));
                // For "active_games/m" this replaces the document written just before. It makes
                // anna the second player, on which her access to the game rests.
                new DocumentTable(session).Write(DocumentWrite.Set(CloudPath.Of("active_games", "m"), new { player1 = "somebody", player2 = "anna" }));
                return true;
            });
        var path = CloudPath.Parse(text);
        // The values are worked out from left to right, so both reads see the server's document
        // before any merge can change it.
        Assert.Equal((ownerReads, otherReads, ownerWrites, otherWrites), (
            await Refusal(anna.Documents.Read(path, Stop)) == null,
            await Refusal(bert.Documents.Read(path, Stop)) == null,
            await Refusal(anna.Documents.Merge(path, new { room_code = "" })) == null,
            await Refusal(bert.Documents.Merge(path, new { room_code = "" })) == null));
        // A reward can be deleted by its owner but not written. Everywhere else in the list,
        // deleting goes with writing.
        Assert.Equal(text == "player_rewards/anna" || ownerWrites, await Refusal(anna.Documents.Delete(path)) == null);
        // A player can't merge other fields into the game, but may update the presence flag of
        // their own seat, here the second.
        if (text == "active_games/m")
            Assert.Equal([null, CloudError.PermissionDenied], [await Refusal(anna.Documents.Update(path, new { player2Present = true })), await Refusal(anna.Documents.Update(path, new { player1Present = false }))]);
    }

    [Fact]
    public async Task A_transaction_runs_again_when_others_were_faster()
    {
        var store = (await Connect("anna")).Documents;
        var path = Saves.Child("anna");
        await store.Set(path, new { count = 0 });
        Task Count() => store.RunTransaction(async transaction =>
        {
            (await transaction.Read(path)).TryGet<long>("count", out var count);
            // Without another run, two transactions could both read 0 and both write 1. Three that
            // take turns end at 3.
            transaction.Write(DocumentWrite.Merge(path, new { count = count + 1 }));
            return true;
        });
        await Task.WhenAll(Count(), Count(), Count());
        Assert.True((await store.Read(path, Stop)).TryGet<long>("count", out var count));
        Assert.Equal(3, count);
    }

    [Fact]
    public async Task Who_listens_hears_at_once_and_of_what_other_games_change()
    {
        var (here, there) = (await Connect("anna"), await Connect("anna"));
        // The listener may be called on another thread, so the test takes its news from a blocking
        // collection with a time limit.
        var news = new System.Collections.Concurrent.BlockingCollection<bool>();
        using (here.Documents.Listen(Saves.Child("anna"), document => news.Add(document.Exists)))
        {
            Assert.True(news.TryTake(out var exists, 5000, Stop) && !exists);
            await there.Documents.Set(Saves.Child("anna"), new { });
            Assert.True(news.TryTake(out exists, 5000, Stop) && exists);
        }
        // The listener has been disposed of by now, so this deletion must stay unheard for the
        // half second that the test waits.
        await there.Documents.Delete(Saves.Child("anna"));
        Assert.False(news.TryTake(out _, 500, Stop));
    }

    [Fact]
    public async Task An_account_is_the_same_in_a_new_cloud_when_the_old_one_is_damaged()
    {
        using var log = new ErrorLog();
        var before = await Connect("anna");
        var id = before.Account.CurrentUser!.Id;
        // The database has to be released before it's overwritten. Clearing the list keeps Dispose
        // from closing this client a second time.
        before.Dispose();
        _open.Clear();
        // Only the database is damaged. The account file beside it is untouched, and the id is
        // expected to survive through it.
        File.WriteAllText(Path.Combine(_folder, "cloud.db"), new string('x', 5000));
        var after = await Connect("anna");
        Assert.Equal(id, after.Account.CurrentUser!.Id);
        Assert.NotEmpty(Directory.GetFiles(_folder, "cloud.db.corrupt-*"));
        Assert.NotEmpty(log.Errors);
    }

    [Fact]
    public async Task A_cloud_out_of_order_fails_with_a_code()
    {
        var cloud = await Connect("anna");
        // Has no account file, never signs in and doesn't share _conditions, so the switches below
        // affect only the other client.
        var nobody = new EmbeddedCloud(Path.Combine(_folder, "cloud.db"), null);
        _open.Add(nobody);
        Assert.Equal(CloudError.Unauthenticated, await Refusal(nobody.Documents.Read(Saves.Child("x"), Stop)));
        _conditions.IsFailing = true;
        Assert.Equal((CloudStatus.Broken, CloudError.Internal), (await cloud.Check(Stop), await Refusal(cloud.Tree.Read(CloudPath.Root, Stop))));
        // IsFailing is still set, so this also checks that being offline takes precedence over
        // failing.
        _conditions.IsOffline = true;
        Assert.Equal((CloudStatus.Away, CloudError.Unavailable), (await cloud.Check(Stop), await Refusal(cloud.Documents.Delete(Saves.Child("x")))));
    }

    [Fact]
    public void A_record_takes_what_it_knows_and_keeps_the_rest()
    {
        // Names must match in case: "name" is ignored and Name stays empty. The long 7 is
        // converted to the int of Trophies.
        var card = CloudValue.To<Card>(new Dictionary<string, object?> { ["Trophies"] = 7L, ["name"] = "other case", ["Wares"] = new List<object?> { "hat" } });
        Assert.Equal(("", 7, "hat", DateTime.UnixEpoch), (card.Name, card.Trophies, card.Wares.Single(), card.Since));
        Assert.Equal(DateTime.MinValue, Timestamp.From(DateTime.MinValue).ToDateTime());
    }

    [Fact]
    public async Task The_tree_grows_and_loses_branches()
    {
        var tree = (await Connect("anna")).Tree;
        var house = CloudPath.Of("houses", "a");
        await tree.Set(house, new { name = "A", users = new { anna = true }, steps = (int[])[3, 4] }, Stop);
        // This key begins with the same letter as the house but is no part of it. Reading or
        // removing "houses/a" must leave it alone.
        await tree.Set(CloudPath.Of("houses", "a0"), "neighbour", Stop);
        // The slash leads to a deeper entry and keeps anna beside bert, while null removes the
        // name.
        await tree.Update(house, new Dictionary<string, object?> { ["users/bert"] = 1.5, ["name"] = null }, Stop);
        Assert.Equal("""{"steps":[3,4],"users":{"anna":true,"bert":1.5}}""", (await tree.Read(house, Stop)).Json);
        // Turns the plain value true into a branch. In the tree, the server's time is stored as a
        // long, not as a Timestamp.
        await tree.Set(house.Child("users").Child("anna").Child("since"), ServerTime.Now, Stop);
        Assert.IsType<long>((await tree.Read(house.Child("users").Child("anna").Child("since"), Stop)).Value);
        await tree.Set(house, null, Stop);
        Assert.Equal("""{"houses":{"a0":"neighbour"}}""", (await tree.Read(CloudPath.Root, Stop)).Json);
    }
}
