using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Economy.Rewards;
using Varnolo.Online;
using Varnolo.Players.Mercantile;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Widgets;

namespace Varnolo.Economy.CustomerServices;

/// <summary>
/// Hands over what customer service has left for the player in the cloud, and clears it away. Until that has worked, the
/// saved game remembers which gifts those were, so that none is given twice.
/// </summary>
public sealed partial class CustomerServicesService() : BaseService(autoInitialize: true), IGameStateRecord
{
    private const string FieldName = "customerServiceClaim";

    [Injected] private partial IFirestoreProvider Firestore { get; }
    [Injected] private partial IPlayerIdProvider PlayerIds { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial ICustomerServiceRewardsConfigProvider Config { get; }
    [Injected] private partial IResourceLoadTask<AssetRepository> Assets { get; }
    [Injected] private partial IResourceLoadTask<SpriteRepository> Sprites { get; }
    [Injected] private partial IPendingRewards PendingRewards { get; }
    [Injected] private partial SaveGameManager SaveGameManager { get; }
    [Injected] private partial IGiftDisplay Display { get; }

    /// <summary>What was granted and may still lie in the cloud, before what has come since.</summary>
    private List<CustomerServiceReward> _granted = [];

    public async Task GetAndClaimCsRewards()
    {
        var playerId = await PlayerIds.Initialize();
        var document = await Firestore.ReadDocument<RewardsDocument>(FirestoreConstants.PlayerRewardsCollectionName, playerId);
        if (document is not { IsSuccess: true, Data.Rewards: { } gifts })
        {
            // Nothing lies there any more.
            if (document.Error == FirestoreProvider.NotFound) Remember([]);
            return;
        }

        List<CustomerServiceReward> latest = gifts.Take(_granted.Count).SequenceEqual(_granted) ? gifts[_granted.Count..] : gifts;
        if (latest.Count > 0)
        {
            var rewards = latest.ConvertAll(ToReward);
            // The gifts and the memory of them are saved together.
            var key = PendingRewards.HoldNew("customer_service", rewards.OfType<RewardItem>());
            Remember(gifts);
            PendingRewards.Settle(key);
            Show([.. latest.Where((_, index) => rewards[index] != null)], playerId);
        }
        if (await Firestore.DeleteDocument(FirestoreConstants.PlayerRewardsCollectionName, playerId)) Remember([]);
    }

    string IGameStateRecord.Serialize() => JsonConvert.SerializeObject(_granted);

    void IGameStateRecord.Deserialize(string text) => _granted = JsonConvert.DeserializeObject<List<CustomerServiceReward>>(text) ?? [];

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(
            Features.Initialize(), SaveGameManager.Initialize(), PendingRewards.Initialize(), Config.Initialize(), Assets.Initialize(), Sprites.Initialize());
        SaveGameManager.AddRecord(FieldName, this);
        if (Features.GetFeatureState("customerServiceRewards")) Claim().LogFailure("Error awarding CS rewards");
    }

    /// <summary>The game does not wait for the cloud.</summary>
    private async Task Claim()
    {
        await Firestore.Initialize();
        await GetAndClaimCsRewards();
    }

    private void Remember(List<CustomerServiceReward> gifts)
    {
        if (_granted.SequenceEqual(gifts)) return;
        _granted = gifts;
        SaveGameManager.ScheduleSave();
    }

    /// <summary>Null for what the game does not know.</summary>
    private RewardItem? ToReward(CustomerServiceReward gift)
    {
        var id = gift.Id ?? "";
        var amount = (int)Math.Clamp(gift.Amount, 0, int.MaxValue);
        RewardItem? reward = !Enum.TryParse<RewardType>(gift.Type, out var type) ? null : type switch
        {
            RewardType.Currency when WalletConst.ConvertToWalletConst(id) is WalletConst.GemID or WalletConst.CoinID => new(
                RewardItemType.Gem, WalletConst.ConvertToWalletConst(id), amount, "common"),
            RewardType.InfiniteLives => new(RewardItemType.InfiniteLives, RewardItemType.InfiniteLives, amount, "common"),
            RewardType.Lives => new(RewardItemType.Lives, RewardItemType.Lives, amount, "common"),
            RewardType.CosmeticItem when FindWare(id) != null => new(RewardItemType.Cosmetic, id, 1, "common"),
            _ => null,
        };
        if (reward == null) Log.Error($"[CustomerServicesService] Nobody knows {gift.Type}-{id}; it is left out");
        return reward;
    }

    private Ware? FindWare(string id) => Assets.Resource?.GetStageasset<Ware>(id);

    private void Show(List<CustomerServiceReward> gifts, string playerId)
    {
        ItemDisplayData[] items = [.. gifts.Select(gift => GetItem(gift, playerId)).OfType<ItemDisplayData>()];
        if (items.Length > 0) Display.Show(items);
    }

    private ItemDisplayData? GetItem(CustomerServiceReward gift, string playerId)
    {
        var type = Enum.Parse<RewardType>(gift.Type!);
        var key = type == RewardType.Currency
            ? (gift.Id == WalletConst.GemID ? "jewel" : gift.Id)
            : Config.Data.RewardTypes.Find(entry => entry.Type == type)?.SpriteKey;
        var icon = string.IsNullOrEmpty(key) ? FindWare(gift.Id ?? "")?.Image : Sprites.Resource?.TryGetSprite(key);
        if (icon != null)
            return new(icon, type == RewardType.InfiniteLives ? Numbers.WriteLength(TimeSpan.FromMinutes(gift.Amount)) : Numbers.Write(gift.Amount));
        Log.Error($"Could not allocate CS reward for: {gift.Type}-{gift.Id} for player: {playerId}");
        return null;
    }
}
