using Newtonsoft.Json;
using Varnolo.Debug.Overlay;
using Varnolo.Economy.Chests;
using Varnolo.Economy.Payments;
using Varnolo.Economy.Rewards;
using Varnolo.Match.Session.Games;
using Varnolo.Players;
using Varnolo.Players.Looks;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;

namespace Bench.Flows;

/// <summary>
/// Tracks what the player should own: their initial items plus all rewards and purchases, minus prices and used boosts. The game's own lists of promises and
/// purchases only say what the player should get, not whether they got it.
/// </summary>
sealed class Accounts(Offers offers, Action<string> reportFault) : GachaManager.OpenGachaBoxListener
{
    /// <summary>How many gems, coins and boosts of each kind the player should own, and 1 for each cosmetic item.</summary>
    private readonly Dictionary<string, long> _expected = [];

    private readonly LifeAccount _lifeAccount = new();

    /// <summary>The promises that the game has kept, and the purchases that it has completed. Each of them counts once.</summary>
    private readonly HashSet<string> _keptPromises = [], _purchaseIds = [];

    /// <summary>The rewards that were granted, and those that chests have shown to the player.</summary>
    private readonly List<string> _grantedRewards = [], _shownRewards = [];

    private Dictionary<string, RewardItem[]> _promises = [];
    private Dictionary<string, long> _lastCounts = [];
    private string _lastDuel = "";
    private int _trophies, _levelGems;

    private IGameStateRecord _pendingRewards = null!;
    private IPaymentsDataProvider _payments = null!;
    private IWalletDataProvider _wallet = null!;
    private PlayerProfile _player = null!;

    /// <summary>The number of opened chests.</summary>
    public int Chests { get; private set; }

    public int Purchases => _purchaseIds.Count;

    /// <summary>Whether a match is in progress. Only then can boosts be used up.</summary>
    public required Func<bool> IsPlaying { get; init; }

    /// <summary>Starts tracking a game that has just started. The expected items are kept, so anything lost by the restart is reported.</summary>
    public void Open()
    {
        _pendingRewards = (IGameStateRecord)GameServices.Find<IPendingRewards>()!;
        _payments = GameServices.Find<IPaymentsDataProvider>()!;
        _wallet = GameServices.Find<IWalletDataProvider>()!;
        _player = GameServices.Find<CharacterManager>()!.Player;
        GameServices.Find<GachaManager>()!.AddOpenGachaBoxListener(this);
        _lastCounts = CountItems();
        _lifeAccount.Open();
    }

    /// <summary>Resets the expected state to what the player owns now.</summary>
    public void Accept()
    {
        _expected.Clear();
        foreach (var (id, amount) in CountItems()) _expected[id] = amount;
        foreach (var purchase in _payments.GetCompleteTransactions()) _purchaseIds.Add(purchase.Uid);
        _shownRewards.Clear();
        BeginLevel();
        _lifeAccount.Reset();
        _lastDuel = _player.LastDuelId;
        _trophies = _player.Trophies;
    }

    /// <summary>Forgets the gems of the previous level. Called when a level has been settled, before its reward is granted.</summary>
    public void BeginLevel()
    {
        offers.BeginLevel();
        _levelGems = 0;
    }

    void GachaManager.OpenGachaBoxListener.OnOpenGachaBox(IReadOnlyList<ChestDrawResult> results, GachaBoxOpener? opener)
    {
        Chests += results.Count;
        _shownRewards.AddRange(results.SelectMany(static result => result.RarePrizes).Select(static prize => Describe(prize.Prize.RewardItem!)));
    }

    /// <summary>Called after each frame, and when the program closes.</summary>
    /// <returns>Whether anything has changed.</returns>
    public bool Update()
    {
        var promises = JsonConvert.DeserializeObject<Dictionary<string, RewardItem[]>>(_pendingRewards.Serialize())!;
        var counts = CountItems();
        var hasChanged = !promises.Keys.SequenceEqual(_promises.Keys) || !counts.SequenceEqual(_lastCounts);

        // The game forgets a promise as soon as it has granted the rewards.
        foreach (var (key, rewards) in _promises)
            if (!promises.ContainsKey(key) && _keptPromises.Add(key)) ExpectRewards(rewards);
        _promises = promises;
        foreach (var purchase in _payments.GetCompleteTransactions())
            if (_purchaseIds.Add(purchase.Uid)) ExpectPurchase(purchase);
        ExpectUsedBoosts(counts);
        _lastCounts = counts;
        _lifeAccount.Update();
        ExpectDuelReward();
        return hasChanged;
    }

    /// <summary>Returns what is missing or surplus. Differences are normal while the game is saving.</summary>
    /// <param name="isAtRest">False while the screen shows rewards that haven't been granted yet.</param>
    public List<string> FindDifferences(bool isAtRest)
    {
        var counts = CountItems();
        var differences = _expected.Keys.Union(counts.Keys)
            .Where(id => !IsAsExpected(id, counts))
            .Select(id => $"{id}: expected {_expected.GetValueOrDefault(id)}, found {counts.GetValueOrDefault(id)}")
            .ToList();
        differences.AddRange(_lifeAccount.FindDifferences());
        if (!isAtRest) return differences;

        differences.AddRange(_promises.Keys.Select(static key => $"{key} was not granted"));
        if (_promises.Count == 0) differences.AddRange(FindMissingRewards().Select(static reward => $"{reward} was shown but not granted"));
        if (_levelGems < offers.LevelGems) differences.Add($"a level paid {_levelGems} gems, but its button said {offers.LevelGems}");
        return differences;
    }

    /// <summary>Called when the game is at rest and everything is correct.</summary>
    public void Settle() => _lifeAccount.Reset();

    private bool IsAsExpected(string id, Dictionary<string, long> counts)
    {
        var isCounted = id is WalletConst.GemID or WalletConst.CoinID || BoostKind.Find(id) != null;
        if (isCounted) return counts.GetValueOrDefault(id) == _expected.GetValueOrDefault(id);
        // A cosmetic item can't be used up, so it's enough that the player has it.
        return counts.ContainsKey(id);
    }

    private List<string> FindMissingRewards()
    {
        var missing = new List<string>(_shownRewards);
        foreach (var reward in _grantedRewards) missing.Remove(reward);
        return missing;
    }

    private static string Describe(RewardItem reward) => $"{reward.RewardItemType} {reward.Id} {reward.Amount}";

    private Dictionary<string, long> CountItems()
    {
        var counts = new Dictionary<string, long>
        {
            [WalletConst.GemID] = _wallet.GetAmount(WalletConst.GemID),
            [WalletConst.CoinID] = _wallet.GetAmount(WalletConst.CoinID),
        };
        foreach (var item in _player.MultiWareInventory.MultiItems)
            if (item.Ware != null) counts[item.Ware.ID] = item.Amount;
        foreach (var ware in _player.Inventory.Wares) counts[ware.ID] = 1;
        return counts;
    }

    private void ExpectUsedBoosts(Dictionary<string, long> counts)
    {
        foreach (var (id, amount) in _lastCounts)
        {
            if (BoostKind.Find(id) == null || counts.GetValueOrDefault(id) >= amount) continue;
            if (IsPlaying()) Expect(id, -1);
            else reportFault($"{id} {amount} -> {counts.GetValueOrDefault(id)}, but no match is running");
        }
    }

    /// <summary>A won duel pays coins, which aren't among the promises.</summary>
    private void ExpectDuelReward()
    {
        if (_player.LastDuelId != _lastDuel && _player.Trophies > _trophies)
            Expect(WalletConst.CoinID, GameServices.Find<ILeagues>()!.GetCoinRewardForLeague(_player.Trophies));
        _lastDuel = _player.LastDuelId;
        _trophies = _player.Trophies;
    }

    private void ExpectPurchase(Transaction purchase)
    {
        ExpectRewards(purchase.RewardData.RewardItems);
        if (purchase.PaymentData is WalletPaymentData price) Expect(price.Id, -price.Amount);
        if (!offers.TryUse(purchase))
            reportFault($"{string.Join(", ", purchase.RewardData.RewardItems)} for {purchase.PaymentData}: no tapped button offered this");
    }

    private void ExpectRewards(IEnumerable<RewardItem> rewards)
    {
        foreach (var reward in rewards)
        {
            _grantedRewards.Add(Describe(reward));
            switch (reward.RewardItemType)
            {
                case RewardItemType.Gem:
                    _levelGems += reward.Amount;
                    Expect(reward.Id, reward.Amount);
                    break;
                case RewardItemType.Coin:
                    Expect(reward.Id, reward.Amount);
                    break;
                case RewardItemType.Boost:
                    // A perk can be owned only once.
                    var isOwnedPerk = BoostKind.Find(reward.Id) is { IsPerk: true } && _expected.GetValueOrDefault(reward.Id) != 0;
                    if (!isOwnedPerk) Expect(reward.Id, reward.Amount);
                    break;
                case RewardItemType.Lives:
                    _lifeAccount.Grant(reward.Amount);
                    break;
                case RewardItemType.InfiniteLives:
                    _lifeAccount.GrantInfinite(reward.Amount);
                    break;
                case RewardItemType.Cosmetic when reward.IsOwnedCosmetic:
                    Expect(WalletConst.GemID, GameServices.Find<ICosmeticItemsConfigProvider>()!.Data.GetGemConversion(reward.Id));
                    break;
                case RewardItemType.Cosmetic:
                    _expected[reward.Id] = 1;
                    break;
            }
        }
    }

    private void Expect(string id, long amount) => _expected[id] = _expected.GetValueOrDefault(id) + amount;
}
