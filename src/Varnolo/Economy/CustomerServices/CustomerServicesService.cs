using Newtonsoft.Json;
using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Economy.Rewards;
using Varnolo.Online;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Widgets;

namespace Varnolo.Economy.CustomerServices;

/// <summary>
/// Hands over what customer service has left for the player in the cloud, and clears it away. Until that has worked, the
/// saved game remembers which gifts those were, so that none is given twice. What this version does not know waits there for
/// one that does.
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
    [Injected] private partial ICosmeticItemsConfigProvider Cosmetics { get; }
    [Injected] private partial IPendingRewards PendingRewards { get; }
    [Injected] private partial SaveGameManager SaveGameManager { get; }
    [Injected] private partial IGiftDisplay Display { get; }

    /// <summary>What was granted and may still lie in the cloud, in the order that it has there.</summary>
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

        var before = new Queue<CustomerServiceReward>(_granted);
        var granted = new List<CustomerServiceReward>();
        var rewards = new List<RewardItem>();
        foreach (var gift in gifts)
        {
            if (before.TryPeek(out var next) && next == gift) before.Dequeue();
            else if (ToReward(gift) is { } reward) rewards.Add(reward);
            else continue;
            granted.Add(gift);
        }
        if (rewards.Count > 0)
        {
            // The gifts and the memory of them are saved together.
            var key = PendingRewards.HoldNew("customer_service", rewards);
            Remember(granted);
            PendingRewards.Settle(key);
            Show(rewards);
        }
        if (granted.Count == gifts.Count && await Firestore.DeleteDocument(FirestoreConstants.PlayerRewardsCollectionName, playerId)) Remember([]);
    }

    string IGameStateRecord.Serialize() => JsonConvert.SerializeObject(_granted);

    void IGameStateRecord.Deserialize(string text) => _granted = JsonConvert.DeserializeObject<List<CustomerServiceReward>>(text) ?? [];

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(
            Features.Initialize(), SaveGameManager.Initialize(), PendingRewards.Initialize(), Config.Initialize(), Cosmetics.Initialize(),
            Assets.Initialize(), Sprites.Initialize());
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

    /// <summary>Null for what the game does not know, and for nothing at all.</summary>
    private RewardItem? ToReward(CustomerServiceReward gift)
    {
        var id = gift.Id ?? "";
        var amount = (int)Math.Clamp(gift.Amount, 0, int.MaxValue);
        RewardItem? reward = !Enum.TryParse<RewardType>(gift.Type, out var type) ? null : type switch
        {
            RewardType.CosmeticItem => FindWare(id) == null ? null : new(RewardItemType.Cosmetic, id, 1, "common"),
            _ when amount == 0 => null,
            RewardType.Currency when WalletConst.ConvertToWalletConst(id) is WalletConst.GemID or WalletConst.CoinID => new(
                RewardItemType.Gem, WalletConst.ConvertToWalletConst(id), amount, "common"),
            RewardType.Currency when BoostKind.Find(id) is { IsPerk: false } boost => new(RewardItemType.Boost, boost.WareId, amount, "common"),
            RewardType.InfiniteLives => new(RewardItemType.InfiniteLives, RewardItemType.InfiniteLives, amount, "common"),
            RewardType.Lives => new(RewardItemType.Lives, RewardItemType.Lives, amount, "common"),
            _ => null,
        };
        if (reward == null) Log.Warning($"[CustomerServicesService] Nobody can be given {gift.Amount} of {gift.Type}-{id}; it stays in the cloud");
        return reward;
    }

    private Ware? FindWare(string id) => Assets.Resource?.GetStageasset<Ware>(id);

    private void Show(IEnumerable<RewardItem> rewards)
    {
        ItemDisplayData[] items = [.. rewards.Select(GetItem).OfType<ItemDisplayData>()];
        if (items.Length > 0) Display.Show(items);
    }

    /// <summary>What the player has got, which need not be what was sent: a piece that he had already has become gems.</summary>
    private ItemDisplayData? GetItem(RewardItem reward)
    {
        if (reward.IsOwnedCosmetic) reward = new(RewardItemType.Gem, WalletConst.GemID, Cosmetics.Data.GetGemConversion(reward.Id));
        if (reward.Amount == 0) return null;
        var icon = reward.RewardItemType switch
        {
            RewardItemType.Cosmetic => FindWare(reward.Id)?.Image,
            RewardItemType.Lives => FindSprite(RewardType.Lives),
            RewardItemType.InfiniteLives => FindSprite(RewardType.InfiniteLives),
            RewardItemType.Boost => BoostKind.Find(reward.Id)?.Tile,
            _ => Sprites.Resource?.TryGetSprite(reward.Id == WalletConst.GemID ? "jewel" : reward.Id),
        };
        if (icon != null)
            return new(
                icon, reward.RewardItemType == RewardItemType.InfiniteLives ? Numbers.WriteLength(TimeSpan.FromMinutes(reward.Amount)) : Numbers.Write(reward.Amount));
        Log.Error($"[CustomerServicesService] There is no picture of {reward}");
        return null;
    }

    private Sprite? FindSprite(RewardType type) => Sprites.Resource?.TryGetSprite(Config.Data.RewardTypes.Find(entry => entry.Type == type)?.SpriteKey ?? "");
}
