using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Core.Utilities;
using Varnolo.Economy.Rewards;
using Varnolo.Online;
using Varnolo.Players.Mercantile;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy.CustomerServices;

/// <summary>
/// Hands over what customer service has left for the player in the cloud, and clears it away. Until that has worked, the
/// saved game remembers which gifts those were, so that none is given twice.
/// </summary>
public sealed class CustomerServicesService() : BaseService(autoInitialize: true), IGameStateRecord
{
    public const string PlayerRewardsCollection = "player_rewards";

    private const string FieldName = "customerServiceClaim";

    private IFirestoreProvider _firestoreProvider = null!;
    private IPlayerIdProvider _playerIdProvider = null!;
    private IFeaturesConfigProvider _featuresConfigProvider = null!;
    private ICustomerServiceRewardsConfigProvider _config = null!;
    private IResourceLoadTask<AssetRepository> _assets = null!;
    private IResourceLoadTask<SpriteRepository> _sprites = null!;
    private IPendingRewards _pendingRewards = null!;
    private SaveGameManager _saveGameManager = null!;
    private IGiftDisplay _display = null!;

    /// <summary>What was granted and may still lie in the cloud, before what has come since.</summary>
    private List<CustomerServiceReward> _granted = [];

    public async Task GetAndClaimCsRewards()
    {
        var playerId = await _playerIdProvider.Initialize();
        var document = await _firestoreProvider.ReadDocument<RewardsDocument>(PlayerRewardsCollection, playerId);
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
            var key = _pendingRewards.HoldNew("customer_service", rewards.OfType<RewardItem>());
            Remember(gifts);
            _pendingRewards.Settle(key);
            Show([.. latest.Where((_, index) => rewards[index] != null)], playerId);
        }
        if (await _firestoreProvider.DeleteDocument(PlayerRewardsCollection, playerId)) Remember([]);
    }

    string IGameStateRecord.Serialize() => JsonConvert.SerializeObject(_granted);

    void IGameStateRecord.Deserialize(string text) => _granted = JsonConvert.DeserializeObject<List<CustomerServiceReward>>(text) ?? [];

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _firestoreProvider);
        dependencyResolver.Inject(out _playerIdProvider);
        dependencyResolver.Inject(out _featuresConfigProvider);
        dependencyResolver.Inject(out _config);
        dependencyResolver.Inject(out _assets);
        dependencyResolver.Inject(out _sprites);
        dependencyResolver.Inject(out _pendingRewards);
        dependencyResolver.Inject(out _saveGameManager);
        dependencyResolver.Inject(out _display);
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(_featuresConfigProvider.Initialize(), _saveGameManager.Initialize(), _pendingRewards.Initialize(), _config.Initialize(), _assets.Initialize(), _sprites.Initialize());
        _saveGameManager.AddRecord(FieldName, this);
        if (_featuresConfigProvider.GetFeatureState("customerServiceRewards")) Claim().LogFailure("Error awarding CS rewards");
    }

    /// <summary>The game does not wait for the cloud.</summary>
    private async Task Claim()
    {
        await _firestoreProvider.Initialize();
        await GetAndClaimCsRewards();
    }

    private void Remember(List<CustomerServiceReward> gifts)
    {
        if (_granted.SequenceEqual(gifts)) return;
        _granted = gifts;
        _saveGameManager.ScheduleSave();
    }

    /// <summary>Null for what the game does not know.</summary>
    private RewardItem? ToReward(CustomerServiceReward gift)
    {
        var (id, amount) = (gift.Id ?? "", (int)Math.Clamp(gift.Amount, 0, int.MaxValue));
        RewardItem? reward = !Enum.TryParse<RewardType>(gift.Type, out var type) ? null : type switch
        {
            RewardType.Currency when WalletConst.ConvertToWalletConst(id) is WalletConst.GemID or WalletConst.CoinID => new(RewardItemType.Gem, WalletConst.ConvertToWalletConst(id), amount, "common"),
            RewardType.InfiniteLives => new(RewardItemType.InfiniteLives, RewardItemType.InfiniteLives, amount, "common"),
            RewardType.Lives => new(RewardItemType.Lives, RewardItemType.Lives, amount, "common"),
            RewardType.CosmeticItem when FindWare(id) != null => new(RewardItemType.Cosmetic, id, 1, "common"),
            _ => null,
        };
        if (reward == null) Log.Error($"[CustomerServicesService] Nobody knows {gift.Type}-{id}; it is left out");
        return reward;
    }

    private Ware? FindWare(string id) => _assets.Resource?.GetStageasset<Ware>(id);

    private void Show(List<CustomerServiceReward> gifts, string playerId)
    {
        ItemDisplayData[] items = [.. gifts.Select(gift => GetItem(gift, playerId)).OfType<ItemDisplayData>()];
        if (items.Length > 0) _display.Show(items);
    }

    private ItemDisplayData? GetItem(CustomerServiceReward gift, string playerId)
    {
        var type = Enum.Parse<RewardType>(gift.Type!);
        var key = type == RewardType.Currency ? (gift.Id == WalletConst.GemID ? "jewel" : gift.Id) : _config.Data.RewardTypes.Find(entry => entry.Type == type)?.SpriteKey;
        var icon = string.IsNullOrEmpty(key) ? FindWare(gift.Id ?? "")?.Image : _sprites.Resource?.TryGetSprite(key);
        if (icon != null) return new(icon, type == RewardType.InfiniteLives ? TimeSpan.FromMinutes(gift.Amount).ShowBiggestTime() : $"{gift.Amount}");
        Log.Error($"Could not allocate CS reward for: {gift.Type}-{gift.Id} for player: {playerId}");
        return null;
    }
}
