using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Payments;
using Varnolo.Match.Session.Flow;
using Varnolo.Players;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Profiles;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Offers;

/// <summary>The gems that levels have added to the bank, and its balance before and after.</summary>
/// <param name="Gained">The number of gems earned. A full bank doesn't accept them all.</param>
/// <param name="WasFull">Whether the bank was already full.</param>
public readonly record struct PiggyBankGain(int From, int To, int Gained, bool WasFull);

/// <summary>Adds gems to a piggy bank for every new star. Stored names call them jewels. Players pay to break the bank and get the gems.</summary>
public sealed partial class PiggyBankManager() : BaseService(autoInitialize: true)
{
    [Injected] private partial IPiggyBankConfigProvider Config { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial IResourceLoadTask<AssetRepository> Assets { get; }
    [Injected] private partial PlayerProfileLoader PlayerProfileLoader { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial PurchaseFlow Purchases { get; }
    [Injected] private partial ITransactionModule TransactionModule { get; }
    [Injected] private partial GameEvent GameEvent { get; }

    /// <summary>Raised when the balance changes.</summary>
    public event Action? Changed;

    public PiggyBankData PiggyBankData => Config.Data;
    public bool IsEnabled => Features.GetFeatureState("piggyBank");

    /// <summary>Whether the player has a bank.</summary>
    public bool IsActive => IsEnabled && SaveGame.NextLevel >= MinLevel;

    /// <summary>Whether the player can buy the contents. While the store is unavailable, the bank keeps saving gems but isn't shown.</summary>
    public bool IsForSale => IsActive && Purchases.SellsForMoney;
    public int CurrentAmount => Save.JewelAmount;
    public int MaxAmount => PiggyBankData.MaxAmount;
    public bool IsFull => CurrentAmount >= MaxAmount;
    public int MinLevel => PiggyBankData.UnlockLevel;
    public string ProductId => PiggyBankData.ProductId;
    public Currency? Currency => Assets.Resource?.GetStageasset<Currency>(PiggyBankData.CurrencyId);

    /// <summary>The gems added by recent levels, until the player has seen them in the bank.</summary>
    public PiggyBankGain? Gain { get; private set; }

    private PiggyBankSave Save => CharacterManager.Player.PiggyBankData;

    public int GetRewardAmountForLevel(Rank oldRank, Rank newRank) => newRank > oldRank ? PiggyBankData.StarMultiplier * (newRank - oldRank) : 0;

    /// <summary>Adds the gems gained in a level. Call this when the level is settled. The map may show them later.</summary>
    public PiggyBankGain AddGems(Rank oldRank, Rank newRank, int level)
    {
        TryUnlock();
        var gain = CalculateGain(oldRank, newRank, level);
        if (gain.Gained == 0) return gain;
        // Add it to the gain of earlier levels that the player hasn't seen yet.
        var unseenGain = Gain is { } earlier ? earlier with { To = gain.To, Gained = earlier.Gained + gain.Gained } : gain;
        SetBalance(gain.To, unseenGain);
        return gain;
    }

    /// <summary>Clears the gain. Call this when the player has seen it.</summary>
    public void ForgetGain() => Gain = null;

    /// <summary>Sells the bank's current contents.</summary>
    public Task<PurchaseResult> BuyBreak() => Purchases.Buy(
        Purchases.ForMoney(ProductId, ProductType.PiggyBank, "default", "Piggy Bank"),
        new RewardItem(RewardItemType.Gem, WalletConst.GemID, CurrentAmount, "common"));

    protected override async Task OnInitialize()
    {
        // Subscribe first, because a purchase that wasn't finished in the last session may be granted as soon as purchases are resumed.
        TransactionModule.Granted += Empty;
        GameEvent.OnLevelSettled += AddGems;
        Own(new Subscription(() => TransactionModule.Granted -= Empty), new Subscription(() => GameEvent.OnLevelSettled -= AddGems));
        await Task.WhenAll(Config.Initialize(), Features.Initialize(force: false));
        await PlayerProfileLoader.Initialize();
        TryUnlock();
    }

    private PiggyBankGain CalculateGain(Rank oldRank, Rank newRank, int level)
    {
        var before = CurrentAmount;
        var gained = GetRewardAmountForLevel(oldRank, newRank);
        if (gained == 0 || level < MinLevel) return new PiggyBankGain(From: before, To: before, Gained: 0, WasFull: IsFull);
        // A bank that was never started gets its first gems now.
        if (before < PiggyBankData.StartAmount) gained += PiggyBankData.StartAmount;
        // A bank that already holds more than the maximum keeps its gems.
        var after = Math.Max(before, Math.Min(before + gained, MaxAmount));
        return new PiggyBankGain(From: before, To: after, gained, WasFull: IsFull);
    }

    private void AddGems(LevelOutcome outcome) => AddGems((Rank)outcome.StarsBefore, (Rank)outcome.Stars, outcome.Level);

    /// <summary>Starts the player's first bank once they have reached its level.</summary>
    private void TryUnlock()
    {
        if (Save.Unlocked || !IsActive) return;
        Save.Unlock();
        SetBalance(PiggyBankData.StartAmount);
    }

    /// <summary>Starts a new bank after a purchase. It keeps the gems that were saved while the player was paying.</summary>
    private void Empty(Transaction purchase)
    {
        if (purchase.PaymentData is not StagixIAPPaymentData { IAPData.ProductType: ProductType.PiggyBank }) return;
        var soldGems = purchase.RewardData.RewardItems.Sum(static reward => reward.Amount);
        var gemsSavedMeanwhile = Math.Max(0, CurrentAmount - soldGems);
        SetBalance(PiggyBankData.StartAmount + gemsSavedMeanwhile);
    }

    internal void SetBalance(int amount, PiggyBankGain? gain = null)
    {
        Gain = gain;
        Save.SetJewels(amount);
        SaveGame.ScheduleSave();
        Changed?.Invoke();
    }
}
