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
public sealed class PiggyBankManager() : BaseService(autoInitialize: true), IDisposable
{
    private IPiggyBankConfigProvider _config = null!;
    private IFeaturesConfigProvider _featuresConfigProvider = null!;
    private IResourceLoadTask<AssetRepository> _assets = null!;
    private PlayerProfileLoader _playerProfileLoader = null!;
    private CharacterManager _characterManager = null!;
    private ISaveGame _saveGame = null!;
    private PurchaseFlow _purchases = null!;
    private ITransactionModule _transactions = null!;
    private GameEvent _gameEvent = null!;

    /// <summary>Told when the balance has changed.</summary>
    public event Action? Changed;

    public PiggyBankData PiggyBankData => _config.Data;
    public bool IsEnabled => _featuresConfigProvider.GetFeatureState("piggyBank");

    /// <summary>Whether the player has a bank.</summary>
    public bool IsActive => IsEnabled && _saveGame.NextLevel >= MinLevel;
    public int CurrentAmount => Save.JewelAmount;
    public int MaxAmount => PiggyBankData.MaxAmount;
    public bool IsFull => CurrentAmount >= MaxAmount;
    public int MinLevel => PiggyBankData.UnlockLevel;
    public string ProductId => PiggyBankData.ProductId;
    public Currency? Currency => _assets.Resource?.GetStageasset<Currency>(PiggyBankData.CurrencyId);

    /// <summary>What levels have brought and the player has not seen yet.</summary>
    public PiggyBankGain? Gain { get; private set; }

    private PiggyBankSave Save => _characterManager.Player.PiggyBankData;

    public int GetRewardAmountForLevel(Rank oldRank, Rank newRank) => newRank > oldRank ? PiggyBankData.StarMultiplier * (newRank - oldRank) : 0;

    /// <summary>Books what a level has gained. Call it when the level is settled; the map may show it later.</summary>
    public PiggyBankGain AbsorbJewels(Rank oldRank, Rank newRank, int level)
    {
        TryUnlock();
        var (before, gained) = (CurrentAmount, GetRewardAmountForLevel(oldRank, newRank));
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
    public Task<PurchaseResult> BuyBreak() => _purchases.Buy(
        _purchases.ForMoney(ProductId, ProductType.PiggyBank, "default", "Piggy Bank"), new RewardItem(RewardItemType.Gem, WalletConst.GemID, CurrentAmount, "common"));

    public void Dispose()
    {
        if (!Initialized) return;
        _transactions.Granted -= Empty;
        _gameEvent.OnLevelSettled -= Absorb;
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _config);
        dependencyResolver.Inject(out _featuresConfigProvider);
        dependencyResolver.Inject(out _assets);
        dependencyResolver.Inject(out _playerProfileLoader);
        dependencyResolver.Inject(out _characterManager);
        dependencyResolver.Inject(out _saveGame);
        dependencyResolver.Inject(out _purchases);
        dependencyResolver.Inject(out _transactions);
        dependencyResolver.Inject(out _gameEvent);
    }

    protected override async Task OnInitialize()
    {
        // A break that the last run has begun may be granted as soon as the purchases start.
        _transactions.Granted += Empty;
        _gameEvent.OnLevelSettled += Absorb;
        await Task.WhenAll(_config.Initialize(), _featuresConfigProvider.Initialize(force: false));
        await _playerProfileLoader.Initialize();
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
        _saveGame.ScheduleSave();
        Changed?.Invoke();
    }
}
