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

/// <summary>What a level has put into the bank.</summary>
/// <param name="Gained">What it was worth, though a full bank takes less.</param>
/// <param name="WasFull">There was no room for any of it.</param>
public readonly record struct PiggyBankGain(int From, int To, int Gained, bool WasFull);

/// <summary>Saves gems for every star, and gives them to who pays for breaking the bank.</summary>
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

    /// <summary>Told when the balance has changed.</summary>
    public event Action? Changed;

    public PiggyBankData PiggyBankData => Config.Data;
    public bool IsEnabled => Features.GetFeatureState("piggyBank");

    /// <summary>Whether the player has a bank.</summary>
    public bool IsActive => IsEnabled && SaveGame.NextLevel >= MinLevel;

    /// <summary>Whether he could break it: it saves on while nothing is sold, and is not shown.</summary>
    public bool IsForSale => IsActive && Purchases.SellsForMoney;
    public int CurrentAmount => Save.JewelAmount;
    public int MaxAmount => PiggyBankData.MaxAmount;
    public bool IsFull => CurrentAmount >= MaxAmount;
    public int MinLevel => PiggyBankData.UnlockLevel;
    public string ProductId => PiggyBankData.ProductId;
    public Currency? Currency => Assets.Resource?.GetStageasset<Currency>(PiggyBankData.CurrencyId);

    /// <summary>What levels have brought and the player has not seen yet.</summary>
    public PiggyBankGain? Gain { get; private set; }

    private PiggyBankSave Save => CharacterManager.Player.PiggyBankData;

    public int GetRewardAmountForLevel(Rank oldRank, Rank newRank) => newRank > oldRank ? PiggyBankData.StarMultiplier * (newRank - oldRank) : 0;

    /// <summary>Books what a level has gained. Call it when the level is settled; the map may show it later.</summary>
    public PiggyBankGain AbsorbJewels(Rank oldRank, Rank newRank, int level)
    {
        TryUnlock();
        var before = CurrentAmount;
        var gained = GetRewardAmountForLevel(oldRank, newRank);
        if (gained == 0 || level < MinLevel) return new(before, before, 0, IsFull);
        if (before < PiggyBankData.StartAmount) gained += PiggyBankData.StartAmount;
        var after = Math.Max(before, Math.Min(before + gained, MaxAmount));
        var gain = new PiggyBankGain(before, after, gained, before >= MaxAmount);
        SetJewels(after, Gain is { } earlier ? earlier with { To = after, Gained = earlier.Gained + gained } : gain);
        return gain;
    }

    /// <summary>The player has seen it.</summary>
    public void ForgetGain() => Gain = null;

    public void ResetJewels() => SetJewels(PiggyBankData.StartAmount);

    /// <summary>Sells what lies in the bank now.</summary>
    public Task<PurchaseResult> BuyBreak() => Purchases.Buy(
        Purchases.ForMoney(ProductId, ProductType.PiggyBank, "default", "Piggy Bank"),
        new RewardItem(RewardItemType.Gem, WalletConst.GemID, CurrentAmount, "common"));

    protected override async Task OnInitialize()
    {
        // A break that the last run has begun may be granted as soon as the purchases start.
        TransactionModule.Granted += Empty;
        GameEvent.OnLevelSettled += Absorb;
        Own(new Subscription(() => TransactionModule.Granted -= Empty), new Subscription(() => GameEvent.OnLevelSettled -= Absorb));
        await Task.WhenAll(Config.Initialize(), Features.Initialize(force: false));
        await PlayerProfileLoader.Initialize();
        TryUnlock();
    }

    private void Absorb(LevelOutcome outcome) => AbsorbJewels((Rank)outcome.StarsBefore, (Rank)outcome.Stars, outcome.Level);

    private void TryUnlock()
    {
        if (Save.Unlocked || !IsActive) return;
        Save.Unlock();
        ResetJewels();
    }

    /// <summary>What was saved while the player paid stays in the next bank.</summary>
    private void Empty(Transaction purchase)
    {
        if (purchase.PaymentData is StagixIAPPaymentData { IAPData.ProductType: ProductType.PiggyBank })
            SetJewels(PiggyBankData.StartAmount + Math.Max(0, CurrentAmount - purchase.RewardData.RewardItems.Sum(static reward => reward.Amount)));
    }

    private void SetJewels(int amount, PiggyBankGain? gain = null)
    {
        Gain = gain;
        Save.SetJewels(amount);
        SaveGame.ScheduleSave();
        Changed?.Invoke();
    }
}
