/*
 * Checks that gifts stored in the cloud reach the player once, even if deletions fail, the disk is
 * full or the stored list changes. Each call of Play is one session of the game: it starts a
 * GameRun on the shared folder, lets a CustomerServicesService claim the gifts, and quits. Saves
 * and cloud.db stay in that folder, so a test alternates between Give and AssertNextRun. The
 * nested Cloud forwards to the run's own provider, but the fields can make it refuse deletions or
 * slip in a gift after a read. Play has to come before the first Give because it fills in the
 * player's ID.
 */
using Stagix;
using Stagix.Tests;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.CustomerServices;
using Varnolo.Economy.Rewards;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Players.Looks;
using Varnolo.Players.SaveGame;
using Varnolo.Save;

namespace Varnolo.Tests.Economy;

public sealed class CustomerServiceTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so sessions share this folder
    /// only within one case.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    /// <summary>
    /// By default the cloud refuses to delete, so granted gifts stay in the list and the game
    /// itself has to remember them.
    /// </summary>
    private bool _canDeleteGifts, _isDeletionConfirmed = true;
    private string _playerId = "", _shownAmounts = "";
    private Gift? _giftDuringRead;
    private List<CustomerServiceReward> _storedGifts = [];

    [Fact]
    public async Task Gifts_from_the_cloud_are_granted_once_even_if_they_cannot_be_deleted()
    {
        var gems = Play().Gems;
        var id = _playerId;
        await Give(id, new("Currency", "jewel", 40), new("Currency", "boost_swap_item", 3), new("InfiniteLives", "", 90));
        AssertNextRun(gems: gems + 40, shownGifts: "40, 3, 90 MIN");
        AssertNextRun(gems: gems + 40, shownGifts: "");

        // A gift added while the granted ones are still in the cloud is granted, too.
        await Give(id, new Gift("Currency", "jewel", 5));
        _canDeleteGifts = true;
        AssertNextRun(gems: gems + 45, shownGifts: "5");
        AssertNextRun(gems: gems + 45, shownGifts: "");
        await Give(id, new Gift("Currency", "jewel", 5));
        AssertNextRun(gems: gems + 50, shownGifts: "5");

        // If the connection breaks before the cloud confirms that it has deleted a gift, the next one is still granted, even if it has the same content.
        _isDeletionConfirmed = false;
        await Give(id, new Gift("Currency", "boost_swap_item", 2));
        // The gift is gone from the cloud, but the game is told that deleting failed. The equal
        // gift in the next step must therefore not be mistaken for the one already granted.
        AssertNextRun(gems: gems + 50, shownGifts: "2");
        _isDeletionConfirmed = true;
        await Give(id, new Gift("Currency", "boost_swap_item", 2));
        AssertNextRun(gems: gems + 50, shownGifts: "2");

        // A gift that arrives while others are being granted isn't deleted with them.
        await Give(id, new Gift("Lives", "", 1));
        _giftDuringRead = new("InfiniteLives", "", 90);
        // The first run shows only the gift that its read returned. The late one has to survive
        // the deletion and shows up in the second run.
        AssertNextRun(gems: gems + 50, shownGifts: "1");
        AssertNextRun(gems: gems + 50, shownGifts: "90 MIN");
        Assert.Empty(_storedGifts);

        // The game shows what was granted, not what was sent.
        await Give(id, new("CosmeticItem", "hair_spikes", 3), new("CosmeticItem", "hair_spikes", 3));
        // The first piece counts as 1 although 3 were sent. The second is a duplicate and turns
        // into 5 gems, which takes the total from 50 to 55.
        AssertNextRun(gems: gems + 55, shownGifts: "1, 5");
        Assert.Empty(_storedGifts);

        // Gifts that can never be granted are deleted.
        await Give(id, new("Currency", "jewel", -2), new("Currency", "perk_take_ball", 1), new("CosmeticItem", "", 1));
        AssertNextRun(gems: gems + 55, shownGifts: "");
        Assert.Empty(_storedGifts);

        // Gifts unknown to this version are kept for one that knows them. The others are still granted, and only once.
        await Give(id, new("Currency", "diamond", 7), new("Currency", "jewel", 5), new("Riddle", "", 1));
        AssertNextRun(gems: gems + 60, shownGifts: "5");
        await Give(id, new Gift("Currency", "jewel", 5));
        AssertNextRun(gems: gems + 65, shownGifts: "5");
        // The two unknown gifts keep the whole list in the cloud, including both jewels that were
        // already granted, although deletions are allowed here.
        Assert.Equal(["diamond", "jewel", "", "jewel"], _storedGifts.Select(static gift => gift.Id));

        // Removing a granted gift from the list doesn't grant the ones after it again.
        await Give(id, new Gift("Lives", "", 1));
        AssertNextRun(gems: gems + 65, shownGifts: "1");
        await RemoveJewels(id);
        // Without the two jewels, the gift of a life moves from the fifth place to the third. It
        // isn't granted again, so a count or position in the list wouldn't be enough to recognize
        // granted gifts.
        AssertNextRun(gems: gems + 65, shownGifts: "");
        Assert.Equal(["diamond", "", ""], _storedGifts.Select(static gift => gift.Id));
    }

    /// <summary>The player's progress is then only in the cloud.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task Gifts_are_granted_once_even_if_the_disk_is_full(bool crashes)
    {
        _canDeleteGifts = true;
        // This first run happens while the disk still works. It provides the player's ID and the
        // number of gems to compare with.
        var gems = Play().Gems;
        await Give(_playerId, new Gift("Currency", "jewel", 40));
        var originalDisk = Disk.Local;
        using (var disk = new TestDisk { IsFull = true })
        {
            Disk.Local = disk;
            Play(crashes);
            // The real disk has to be back before the last run, which must find the 40 gems
            // without a local save from the run before.
            Disk.Local = originalDisk;
        }
        Assert.Equal(gems + 40, Play().Gems);
        Assert.Empty(_storedGifts);
    }

    public void Dispose() => TestFolder.Delete(_folder);

    /// <summary>Runs the game once, and checks the player's gems and the amounts of the gifts that it shows.</summary>
    private void AssertNextRun(int gems, string shownGifts)
    {
        var run = Play();
        Assert.Equal(gems, run.Gems);
        Assert.Equal(shownGifts, run.Shown);
    }

    /// <summary>Runs the game once. Returns the player's gems and the amounts that were shown.</summary>
    /// <param name="crashes">Whether nothing is saved at the end.</param>
    private (int Gems, string Shown) Play(bool crashes = false)
    {
        // Cleared first, so that a run that shows no gifts returns an empty text instead of the
        // amounts of the previous run.
        _shownAmounts = "";
        var run = new GameRun(_folder);
        var service = new CustomerServicesService();
        // Only the cloud and the display are replaced. Everything else comes from the same run, so
        // granted gifts end up in the save that run.Quit leaves for the next session.
        service.ResolveDependencies(new Dictionary<Type, IService?>
        {
            [typeof(IFirestoreProvider)] = new Cloud(run.Get<IFirestoreProvider>(), _canDeleteGifts, _isDeletionConfirmed, GiveDuringRead),
            [typeof(IGiftDisplay)] = new Display(amounts => _shownAmounts = amounts),
            [typeof(IPlayerIdProvider)] = run.Get<IPlayerIdProvider>(),
            [typeof(IFeaturesConfigProvider)] = run.Get<IFeaturesConfigProvider>(),
            [typeof(ICustomerServiceRewardsConfigProvider)] = run.Get<ICustomerServiceRewardsConfigProvider>(),
            [typeof(IResourceLoadTask<AssetRepository>)] = run.Get<IResourceLoadTask<AssetRepository>>(),
            [typeof(IResourceLoadTask<SpriteRepository>)] = run.Get<IResourceLoadTask<SpriteRepository>>(),
            [typeof(ICosmeticItemsConfigProvider)] = run.Get<ICosmeticItemsConfigProvider>(),
            [typeof(IPendingRewards)] = run.Get<IPendingRewards>(),
            [typeof(SaveGameManager)] = run.Save,
            [typeof(IGameStateService)] = run.Get<IGameStateService>(),
        });
        // The gifts that the tests expect are granted with this flag off, by the direct call of
        // GetAndClaimCsRewards below.
        run.Get<IFeaturesConfigProvider>().Data.FeaturesFlags.Find(static flag => flag.Id == "customerServiceRewards")!.Enabled = false;
        run.Host.Run(service.Initialize);
        run.Host.Run(run.Get<IFirestoreProvider>().Initialize);
        run.Host.Run(service.GetAndClaimCsRewards);
        // Reads what is left after claiming. It asks the run's own provider, not the wrapper, so
        // this read can't trigger GiveDuringRead. A missing document counts as an empty list.
        run.Host.Run(async () =>
        {
            _playerId = await run.Get<IPlayerIdProvider>().Initialize();
            _storedGifts = (await run.Get<IFirestoreProvider>().ReadDocument<RewardsDocument>(
                FirestoreConstants.PlayerRewardsCollectionName, _playerId)).Data?.Rewards ?? [];
        });
        var gems = run.Gems;
        // Going offline just before quitting keeps the last progress from reaching the cloud. What
        // was uploaded earlier is still there.
        if (crashes) run.Get<CloudConditions>().IsOffline = true;
        run.Quit();
        return (gems, _shownAmounts);
    }

    /// <summary>
    /// Appends the gifts one after the other, so they are stored and shown in the order of the
    /// arguments. It opens the database file directly and closes it again before the next run.
    /// </summary>
    private async Task Give(string id, params Gift[] gifts)
    {
        using var admin = new CloudAdmin(Path.Combine(_folder, "cloud.db"));
        foreach (var gift in gifts) await admin.Give(id, gift);
    }

    /// <summary>
    /// Replaces the stored list with one that lacks the jewels. It starts from _storedGifts, so it
    /// needs a run after the last gift, or that gift would be lost. The remaining gifts keep their
    /// keys.
    /// </summary>
    private async Task RemoveJewels(string id)
    {
        using var database = new CloudDatabase(Path.Combine(_folder, "cloud.db"));
        Gift[] gifts = [.. from gift in _storedGifts where gift.Id != "jewel" select new Gift(gift.Type!, gift.Id!, gift.Amount) { Key = gift.Key }];
        await database.Run(session =>
        {
            new DocumentTable(session).Write(DocumentWrite.Set(
                CloudPath.Of(FirestoreConstants.PlayerRewardsCollectionName, id), new Dictionary<string, object?> { ["Rewards"] = gifts }));
            return true;
        });
    }

    private async Task GiveDuringRead(string id)
    {
        if (_giftDuringRead is not { } gift) return;
        // Cleared before giving, so that only one read is followed by a new gift.
        _giftDuringRead = null;
        await Give(id, gift);
    }

    private abstract class Service() : BaseService(autoInitialize: false)
    {
        protected override Task OnInitialize() => Task.CompletedTask;
    }

    private sealed class Display(Action<string> onShown) : Service, IGiftDisplay
    {
        /// <summary>
        /// An amount is formatted by the item itself, which is why infinite lives appear as "90
        /// MIN" and not as a plain number.
        /// </summary>
        public void Show(IReadOnlyList<ItemDisplayData> items) => onShown(string.Join(", ", items.Select(static item => $"{item.Amount}")));
    }

    private sealed class Cloud(IFirestoreProvider cloud, bool canDelete, bool isDeletionConfirmed, Func<string, Task> onRead) : Service, IFirestoreProvider
    {
        public Task<Result<IDocumentStore>> TryGetFirebaseFirestore() => cloud.TryGetFirebaseFirestore();
        public Task<Result<bool>> TrySaveDataBatch(
            string collection, string documentId, IReadOnlyDictionary<string, object?> data, Func<IReadOnlyDictionary<string, object?>?, bool> mayReplace) =>
            cloud.TrySaveDataBatch(collection, documentId, data, mayReplace);
        public async Task<Result<T>> ReadDocument<T>(string collection, string documentId)
        {
            var document = await cloud.ReadDocument<T>(collection, documentId);
            // The gift is added after the document was read but before the caller gets it, so it
            // is in the cloud but not in the result.
            await onRead(documentId);
            return document;
        }
        /// <summary>
        /// The order of the conditions matters: without canDelete the cloud is never asked, while
        /// without isDeletionConfirmed it does delete and only the answer becomes false.
        /// </summary>
        public async Task<bool> DeleteDocument<T>(string collection, string documentId, Func<T, bool> isOver) =>
            canDelete && await cloud.DeleteDocument(collection, documentId, isOver) && isDeletionConfirmed;
    }
}
