/*
 * Runs the tests inherited from CloudTests against a cloud that works directly on a database file,
 * and adds cases for damaged and older files, the data tree, error codes and value conversion.
 * Open gives each account its own JSON file beside the shared cloud.db. Database is a separate
 * handle to that same file, through which tests inspect or change what the cloud has stored. Tests
 * that alter the file's bytes must first dispose whatever has it open.
 */
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Tests.Online;

public sealed class EmbeddedCloudTests : CloudTests
{
    /// <summary>
    /// Opened on first use and then kept. CloseDatabase leaves the disposed object here, so a test
    /// that needs Database again must first set this to null.
    /// </summary>
    private CloudDatabase? _database;

    private protected override ICloudDatabase Database => _database ??= new(Path.Combine(_folder, "cloud.db"));

    private protected override ICloud Open(string account) =>
        new EmbeddedCloud(Path.Combine(_folder, "cloud.db"), Path.Combine(_folder, $"{account}.json"), _conditions);

    private protected override void CloseDatabase() => _database?.Dispose();

    [Theory]
    [InlineData(0)]
    [InlineData(0.5)]
    public async Task Players_keep_their_id_when_a_damaged_database_is_replaced(double intactShare)
    {
        // With a share of 0 the whole file is overwritten, with 0.5 only its second half. The id
        // must survive both, which it can only do outside the database.
        using var log = new ErrorLog();
        var before = Open("anna");
        await before.Account.SignInAnonymously(Stop);
        var id = before.Account.CurrentUser!.Id;
        ((IDisposable)before).Dispose();
        DamageFile(intactShare);
        var after = await Connect("anna");
        Assert.Equal(id, after.Account.CurrentUser!.Id);
        Assert.NotEmpty(Directory.GetFiles(_folder, "cloud.db.corrupt-*"));
        await log.WaitFor("cloud.db is damaged", Stop);

        // The new cloud accepts the trophies that the player claims to have.
        await after.Documents.Set(Saves.Child(id), new { multiplayerProfile = new Card { Name = "Anna", Trophies = 1500 } });
        // This method first uses Database here, after the replacement, so it opens the new file
        // and not the damaged one.
        Assert.Equal(1500, await Database.Run(session => new CardTable(session).GetTrophies(id)));
    }

    [Fact]
    public async Task Players_keep_their_save_when_another_part_of_the_database_is_damaged()
    {
        using var log = new ErrorLog();
        var before = await Connect("anna");
        var save = Saves.Child(before.Account.CurrentUser!.Id);
        await before.Documents.Set(save, new { level = 60 });
        // The page number has to be looked up while the database is still intact. SQLite created
        // this index itself for a unique column of the accounts table.
        var page = await Database.Run(static session =>
            session.Query("SELECT rootpage FROM sqlite_master WHERE name = 'sqlite_autoindex_accounts_1'", static row => row.GetInt32(0))[0]);
        ((IDisposable)before).Dispose();
        CloseDatabase();
        // The index page ends with the account's id. Change a letter of it, so that the account can't be found.
        var path = Path.Combine(_folder, "cloud.db");
        var content = File.ReadAllBytes(path);
        // SQLite counts pages from 1, so with 4096 bytes each, page 5 covers bytes 16384 to 20479,
        // and this changes byte 20470. The position depends on that page size and on the id being
        // the last thing in the page.
        content[page * 4096 - 10]++;
        File.WriteAllBytes(path, content);

        var after = await Connect("anna");
        Assert.Equal(60L, (await after.Documents.Read(save, Stop)).Fields!["level"]);
        await log.WaitFor("cloud.db is damaged", Stop);
    }

    [Fact]
    public async Task A_gift_from_the_operator_does_not_replace_a_partly_damaged_database()
    {
        // Creates the file, so that there is something to damage.
        await Database.Run(static _ => true);
        CloseDatabase();
        DamageFile(intactShare: 0.5);
        // A game replaces a database with this much damage, as the test with a share of 0.5 shows.
        // The operator's tool must leave the file in place and still not throw.
        using var admin = new CloudAdmin(Path.Combine(_folder, "cloud.db"));
        await admin.Give("anna", new("Currency", "gem", 5));
        Assert.Empty(Directory.GetFiles(_folder, "cloud.db.corrupt-*"));
    }

    [Fact]
    public async Task A_database_from_an_earlier_version_is_upgraded()
    {
        // Dropping the columns that were added later turns the current file into an old one.
        foreach (var (table, column, _) in SqliteDialect.LaterColumns)
            await Database.Run(session => session.Execute($"ALTER TABLE {table} DROP COLUMN {column}"));
        CloseDatabase();
        // Lets the Database property open the upgraded file at the end instead of returning the
        // disposed handle.
        _database = null;
        // Several games may share the file and start at the same time after an update.
        var games = Enumerable.Range(0, 8).Select(_ => new CloudDatabase(Path.Combine(_folder, "cloud.db"))).ToList();
        // SQLite reports an error when a column is added twice, so the upgrade must cope with
        // eight instances that all find it missing.
        await Task.WhenAll(games.Select(static game => game.Run(static _ => true)));
        games.ForEach(static game => game.Dispose());
        var cloud = await Connect("anna");
        var id = cloud.Account.CurrentUser!.Id;
        await cloud.Documents.Set(Saves.Child(id), new { multiplayerProfile = new Card { Name = "Anna", Trophies = 1500 } });
        Assert.Equal(1500, await Database.Run(session => new CardTable(session).GetTrophies(id)));
    }

    [Fact]
    public async Task Updating_many_entries_of_a_large_stored_dictionary_is_fast()
    {
        var names = Enumerable.Range(0, 50_000).Select(static number => $"{number}").ToList();
        var save = Saves.Child("anna");
        await Database.Run(session =>
        {
            new DocumentTable(session).Write(DocumentWrite.Set(save, new { map = names.ToDictionary(static name => name, static _ => 0) }));
            return true;
        });
        var update = Database.Run(session =>
        {
            // Each key, such as "map.7", changes one entry. Copying or searching the whole
            // dictionary for each would take 50,000 times 50,000 steps, which is 2.5 billion, and
            // miss the time limit below.
            new DocumentTable(session).Write(DocumentWrite.Update(save, names.ToDictionary(static name => $"map.{name}", static _ => 1)));
            return new DocumentTable(session).Read(save);
        });
        Assert.True((await update.WaitAsync(TimeSpan.FromSeconds(20), Stop)).TryGet<long>("map.49999", out var value) && value == 1);
    }

    [Fact]
    public async Task Values_in_the_cloud_tree_can_be_set_updated_and_removed()
    {
        var tree = (await Connect("anna")).Tree;
        var house = CloudPath.Of("houses", "a");
        await tree.Set(house, new { name = "A", users = new { anna = true }, steps = (int[])[3, 4] }, Stop);
        // This key starts with the text of its neighbour "a", so a removal that merely compared
        // the beginnings of paths would delete it too.
        await tree.Set(CloudPath.Of("houses", "a0"), "neighbour", Stop);
        // Update changes only the paths it names: a slash leads to a nested value, and null
        // removes one. So name disappears, bert joins anna, and steps stays. The JSON lists keys
        // in sorted order.
        await tree.Update(house, new Dictionary<string, object?> { ["users/bert"] = 1.5, ["name"] = null }, Stop);
        Assert.Equal("""{"steps":[3,4],"users":{"anna":true,"bert":1.5}}""", (await tree.Read(house, Stop)).Json);
        // The value of anna was true. Writing below it must turn it into an object.
        await tree.Set(house.Child("users").Child("anna").Child("since"), ServerTime.Now, Stop);
        Assert.IsType<long>((await tree.Read(house.Child("users").Child("anna").Child("since"), Stop)).Value);
        await tree.Set(house, null, Stop);
        Assert.Equal("""{"houses":{"a0":"neighbour"}}""", (await tree.Read(CloudPath.Root, Stop)).Json);
    }

    [Fact]
    public async Task Requests_to_a_broken_or_offline_cloud_fail_with_an_error_code()
    {
        var cloud = await Connect("anna");
        // Without an account file, and without signing in, even a read is refused.
        using var signedOutCloud = new EmbeddedCloud(Path.Combine(_folder, "cloud.db"), null);
        Assert.Equal(CloudError.Unauthenticated, await Refusal(signedOutCloud.Documents.Read(Saves.Child("x"), Stop)));
        _conditions.IsFailing = true;
        Assert.Equal(CloudStatus.Broken, await cloud.Check(Stop));
        Assert.Equal(CloudError.Internal, await Refusal(cloud.Tree.Read(CloudPath.Root, Stop)));
        // IsFailing is still set here, so being offline takes precedence over being broken.
        _conditions.IsOffline = true;
        Assert.Equal(CloudStatus.Away, await cloud.Check(Stop));
        Assert.Equal(CloudError.Unavailable, await Refusal(cloud.Documents.Delete(Saves.Child("x"))));
    }

    [Fact]
    public void Fields_missing_from_a_document_keep_their_defaults()
    {
        // Keys must match in case: "name" doesn't fill Name, which keeps its empty default.
        var card = CloudValue.To<Card>(new Dictionary<string, object?> { ["Trophies"] = 7L, ["name"] = "other case", ["Wares"] = new List<object?> { "hat" } });
        Assert.Equal("", card.Name);
        Assert.Equal(7, card.Trophies);
        Assert.Equal("hat", card.Wares.Single());
        Assert.Equal(DateTime.UnixEpoch, card.Since);
        Assert.Equal(DateTime.MinValue, Timestamp.From(DateTime.MinValue).ToDateTime());
    }

    [Fact]
    public void Invalid_numbers_and_times_are_rejected()
    {
        Assert.Equal(
            CloudError.InvalidArgument,
            Assert.Throws<CloudException>(static () => new DocumentQuery(Saves).Where("Trophies", Comparison.Less, double.NaN)).Code);
        // The time lies in the last second that DateTime can hold and has an overlong fraction. It
        // must lead to an error code, not to some other exception.
        Assert.Equal(
            CloudError.InvalidArgument,
            Assert.Throws<CloudException>(static () => CloudWire.ReadMap("""{"since":{"@time":"9999-12-31T23:59:59.2147483647"}}""")).Code);
    }

    /// <summary>
    /// Overwrites the end of the file without changing its length. Of 40,960 bytes, a share of 0.5
    /// keeps the first 20,480. The database must be closed before this is called.
    /// </summary>
    private void DamageFile(double intactShare)
    {
        var path = Path.Combine(_folder, "cloud.db");
        var content = File.ReadAllBytes(path);
        content.AsSpan((int)(content.Length * intactShare)).Fill((byte)'x');
        File.WriteAllBytes(path, content);
    }
}
