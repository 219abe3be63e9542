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
using Varnolo.Save;
using Varnolo.Ui.Widgets;

namespace Varnolo.Economy.CustomerServices;

/// <summary>
/// Grants the gifts that customer service has left for the player in the cloud, and then deletes them. Until they're deleted, the saved game remembers them, so
/// that none is granted twice. Gifts that only a newer version of the game supports stay in the cloud. Invalid gifts are deleted with the others.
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
    [Injected] private partial IGameStateService Saves { get; }
    [Injected] private partial SaveGameManager SaveGameManager { get; }
    [Injected] private partial IGiftDisplay Display { get; }

    /// <summary>The gifts that were granted or skipped but may still be in the cloud.</summary>
    private List<CustomerServiceReward> _finishedGifts = [];

    public async Task GetAndClaimCsRewards()
    {
        var playerId = await PlayerIds.Initialize();
        var document = await Firestore.ReadDocument<RewardsDocument>(FirestoreConstants.PlayerRewardsCollectionName, playerId);
        if (document is not { IsSuccess: true, Data.Rewards: { } gifts })
        {
            // The gifts have been deleted from the cloud, so there's no need to remember them.
            if (document.Error == FirestoreProvider.NotFound) Remember([]);
            return;
        }

        var (rewards, finishedGifts) = Evaluate(gifts);
        if (rewards.Count == 0) Remember(finishedGifts);
        else
        {
            // First save the rewards together with the record of their gifts. If the game crashes after that, the next launch grants them.
            var key = PendingRewards.HoldNew("customer_service", rewards);
            Remember(finishedGifts);
            PendingRewards.Settle(key);
            Show(rewards);
        }
        // Keep the gifts that only a newer version of the game supports.
        var areAllFinished = finishedGifts.Count == gifts.Count;
        if (!areAllFinished) return;
        // Also wait for the upload. On a full disk, only the cloud's save contains the gifts.
        if (!(await Saves.SaveGameState()).IsSuccess) return;
        // If more gifts have arrived in the meantime, the document isn't deleted, and the next launch grants them.
        var isDeleted = await Firestore.DeleteDocument<RewardsDocument>(
            FirestoreConstants.PlayerRewardsCollectionName, playerId, current => current.Rewards == null || current.Rewards.SequenceEqual(gifts));
        if (isDeleted) Remember([]);
    }

    string IGameStateRecord.Serialize() => JsonConvert.SerializeObject(_finishedGifts);

    void IGameStateRecord.Deserialize(string text) => _finishedGifts = JsonConvert.DeserializeObject<List<CustomerServiceReward>>(text) ?? [];

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(
            Features.Initialize(), SaveGameManager.Initialize(), PendingRewards.Initialize(), Config.Initialize(), Cosmetics.Initialize(),
            Assets.Initialize(), Sprites.Initialize());
        SaveGameManager.AddRecord(FieldName, this);
        // Don't claim gifts while the player has to choose between saves, because they could be lost with the rejected save.
        if (Saves.Choice == null && Features.GetFeatureState("customerServiceRewards")) Claim().LogFailure("Error awarding CS rewards");
    }

    /// <summary>Claims the gifts in the background, so that the game doesn't wait for the cloud.</summary>
    private async Task Claim()
    {
        await Firestore.Initialize();
        await GetAndClaimCsRewards();
    }

    /// <summary>
    /// Determines the rewards to grant, and which gifts need no further action after that. The others are only supported by a newer version of the game.
    /// </summary>
    private (List<RewardItem> Rewards, List<CustomerServiceReward> FinishedGifts) Evaluate(List<CustomerServiceReward> gifts)
    {
        var rewards = new List<RewardItem>();
        var finished = new List<CustomerServiceReward>();
        List<CustomerServiceReward> finishedEarlier = [.. _finishedGifts];
        foreach (var gift in gifts)
        {
            // If there are several equal gifts, each finished one only accounts for one of them. Earlier versions of the game remember no keys.
            if (finishedEarlier.Remove(gift) || finishedEarlier.Remove(gift with { Key = null })) finished.Add(gift);
            else if (IsInvalid(gift))
            {
                Log.Warning($"[CustomerServicesService] Skipped invalid gift: {gift.Amount} of {gift.Type}-{gift.Id}");
                finished.Add(gift);
            }
            else if (ToReward(gift) is { } reward)
            {
                rewards.Add(reward);
                finished.Add(gift);
            }
        }
        return (rewards, finished);
    }

    private void Remember(List<CustomerServiceReward> gifts)
    {
        if (_finishedGifts.SequenceEqual(gifts)) return;
        _finishedGifts = gifts;
        SaveGameManager.ScheduleSave();
    }

    /// <summary>
    /// Whether no version of the game could grant this gift: it lacks a type or id, its amount is below 1, or it's a perk, which customer service can't give.
    /// </summary>
    private static bool IsInvalid(CustomerServiceReward gift) => gift.Type switch
    {
        null or "" => true,
        nameof(RewardType.CosmeticItem) => string.IsNullOrEmpty(gift.Id),
        nameof(RewardType.Currency) => gift.Amount < 1 || string.IsNullOrEmpty(gift.Id) || BoostKind.Find(gift.Id) is { IsPerk: true },
        nameof(RewardType.Lives) or nameof(RewardType.InfiniteLives) => gift.Amount < 1,
        _ => false,
    };

    /// <summary>Returns null for gifts that this version doesn't know.</summary>
    private RewardItem? ToReward(CustomerServiceReward gift)
    {
        var id = gift.Id ?? "";
        var amount = (int)Math.Min(gift.Amount, int.MaxValue);
        return gift.Type switch
        {
            nameof(RewardType.CosmeticItem) when FindWare(id) != null => new(RewardItemType.Cosmetic, id, 1, "common"),
            nameof(RewardType.Currency) => ToCurrencyOrBoost(id, amount),
            nameof(RewardType.InfiniteLives) => new(RewardItemType.InfiniteLives, RewardItemType.InfiniteLives, amount, "common"),
            nameof(RewardType.Lives) => new(RewardItemType.Lives, RewardItemType.Lives, amount, "common"),
            _ => null,
        };
    }

    /// <summary>Returns the reward for a gift of the type "Currency". In gifts, that includes boosts.</summary>
    private static RewardItem? ToCurrencyOrBoost(string id, int amount)
    {
        var currency = WalletConst.ConvertToWalletConst(id);
        // The reward type for gems also works for coins, because the ID decides which of them the player gets.
        if (currency is WalletConst.GemID or WalletConst.CoinID) return new RewardItem(RewardItemType.Gem, currency, amount, "common");
        if (BoostKind.Find(id) is { } boost) return new RewardItem(RewardItemType.Boost, boost.WareId, amount, "common");
        return null;
    }

    private Ware? FindWare(string id) => Assets.Resource?.GetStageasset<Ware>(id);

    private void Show(IEnumerable<RewardItem> rewards)
    {
        ItemDisplayData[] items = [.. rewards.Select(GetItem).OfType<ItemDisplayData>()];
        if (items.Length > 0) Display.Show(items);
    }

    /// <summary>Returns what the player received, or null if that's nothing or there is no picture of it.</summary>
    private ItemDisplayData? GetItem(RewardItem reward)
    {
        // Cosmetics that the player already owned were converted to gems.
        var received = reward.IsOwnedCosmetic ? new RewardItem(RewardItemType.Gem, WalletConst.GemID, Cosmetics.Data.GetGemConversion(reward.Id)) : reward;
        if (received.Amount == 0) return null;
        var icon = received.RewardItemType switch
        {
            RewardItemType.Cosmetic => FindWare(received.Id)?.Image,
            RewardItemType.Lives => FindSprite(RewardType.Lives),
            RewardItemType.InfiniteLives => FindSprite(RewardType.InfiniteLives),
            RewardItemType.Boost => BoostKind.Find(received.Id)?.Tile,
            _ when received.Id == WalletConst.GemID => Sprites.Resource?.TryGetSprite("jewel"),
            _ => Sprites.Resource?.TryGetSprite(received.Id),
        };
        if (icon == null)
        {
            Log.Error($"[CustomerServicesService] No picture for {received}");
            return null;
        }
        var amount = received.RewardItemType == RewardItemType.InfiniteLives
            ? Numbers.WriteLength(TimeSpan.FromMinutes(received.Amount))
            : Numbers.Write(received.Amount);
        return new ItemDisplayData(icon, amount);
    }

    private Sprite? FindSprite(RewardType type) => Sprites.Resource?.TryGetSprite(Config.Data.RewardTypes.Find(entry => entry.Type == type)?.SpriteKey ?? "");
}
