using Newtonsoft.Json;
using Varnolo.Core.Utilities;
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
    private readonly Dictionary<string, long> _expected = [];
    private readonly HashSet<string> _grantedKeys = [], _purchaseIds = [];
    private readonly List<string> _grantedRewards = [], _shownRewards = [];
    private Dictionary<string, RewardItem[]> _promised = [];
    private Dictionary<string, long> _lastCounts = [];
    private SagaLives _lastLives = new();
    private string _lastDuel = "";
    private int _trophies, _levelGems;

    /// <summary>
    /// Lives, and minutes of infinite lives: how many the player was granted, and how many have arrived. More lives can arrive than were granted, because they
    /// also refill by themselves.
    /// </summary>
    private double _arrivedLives, _grantedLives, _arrivedMinutes, _grantedMinutes;

    private IGameStateRecord _promises = null!;
    private IPaymentsDataProvider _payments = null!;
    private IWalletDataProvider _wallet = null!;
    private PlayerProfile _player = null!;
    private Lives _lives = null!;

    public int Chests { get; private set; }

    public int Purchases => _purchaseIds.Count;

    /// <summary>Whether a match is in progress. Only then can boosts be used up.</summary>
    public required Func<bool> IsPlaying { get; init; }

    /// <summary>Starts tracking a game that has just started. The expected items are kept, so anything lost by the restart is reported.</summary>
    public void Open()
    {
        _promises = (IGameStateRecord)GameServices.Find<IPendingRewards>()!;
        _payments = GameServices.Find<IPaymentsDataProvider>()!;
        _wallet = GameServices.Find<IWalletDataProvider>()!;
        _player = GameServices.Find<CharacterManager>()!.Player;
        _lives = GameServices.Find<Lives>()!;
        GameServices.Find<GachaManager>()!.AddOpenGachaBoxListener(this);
        _lastCounts = Count();
        // Quitting during a level cost a life. Add it back, because it could hide one that arrived in the meantime.
        if (_lastLives.ReservedLives > 0) _arrivedLives++;
    }

    /// <summary>Resets the expected state to what the player owns now.</summary>
    public void Accept()
    {
        _expected.Clear();
        foreach (var (id, amount) in Count()) _expected[id] = amount;
        foreach (var purchase in _payments.GetCompleteTransactions()) _purchaseIds.Add(purchase.Uid);
        _shownRewards.Clear();
        BeginLevel();
        ResetLives();
        (_lastDuel, _trophies) = (_player.LastDuelId, _player.Trophies);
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
        var (promisedBefore, countsBefore) = (_promised, _lastCounts);
        var promised = JsonConvert.DeserializeObject<Dictionary<string, RewardItem[]>>(_promises.Serialize())!;
        foreach (var (key, rewards) in _promised)
            if (!promised.ContainsKey(key) && _grantedKeys.Add(key)) Expect(rewards);
        _promised = promised;
        foreach (var purchase in _payments.GetCompleteTransactions())
            if (_purchaseIds.Add(purchase.Uid)) Expect(purchase);
        CountSpentBoosts();
        CountLives();
        if (_player.LastDuelId != _lastDuel && _player.Trophies > _trophies)
            Expect(WalletConst.CoinID, GameServices.Find<ILeagues>()!.GetCoinRewardForLeague(_player.Trophies));
        (_lastDuel, _trophies) = (_player.LastDuelId, _player.Trophies);
        return !promisedBefore.Keys.SequenceEqual(_promised.Keys) || !countsBefore.SequenceEqual(_lastCounts);
    }

    /// <summary>Returns what is missing or surplus, or an empty string if everything is correct. Differences are normal while the game is saving.</summary>
    /// <param name="isAtRest">False while the screen shows rewards that haven't been granted yet.</param>
    public string Compare(bool isAtRest)
    {
        var counts = Count();
        var missingRewards = new List<string>(_shownRewards);
        var grantedRewards = new List<string>(_grantedRewards);
        missingRewards.RemoveAll(grantedRewards.Remove);
        var differences = new List<string>();
        foreach (var id in _expected.Keys.Union(counts.Keys))
            if (IsCounted(id) ? _expected.GetValueOrDefault(id) != counts.GetValueOrDefault(id) : !counts.ContainsKey(id))
                differences.Add($"{id}: expected {_expected.GetValueOrDefault(id)}, found {counts.GetValueOrDefault(id)}");
        if (_grantedLives > _arrivedLives) differences.Add($"{_grantedLives} lives were granted, but only {_arrivedLives} have arrived");
        if (_grantedMinutes > _arrivedMinutes + .1)
            differences.Add($"{_grantedMinutes} minutes of infinite lives were granted, but only {_arrivedMinutes} have arrived");
        if (!isAtRest) return string.Join(", ", differences);
        differences.AddRange(_promised.Keys.Select(static key => $"{key} was not granted"));
        if (_promised.Count == 0) differences.AddRange(missingRewards.Select(static reward => $"{reward} was shown but not granted"));
        if (_levelGems < offers.LevelGems) differences.Add($"a level paid {_levelGems} gems, but its button said {offers.LevelGems}");
        if (differences.Count == 0) ResetLives();
        return string.Join(", ", differences);
    }

    private static bool IsCounted(string id) => id is WalletConst.GemID or WalletConst.CoinID || BoostKind.Find(id) != null;

    private static string Describe(RewardItem reward) => $"{reward.RewardItemType} {reward.Id} {reward.Amount}";

    private Dictionary<string, long> Count()
    {
        var all = new Dictionary<string, long>
        {
            [WalletConst.GemID] = _wallet.GetAmount(WalletConst.GemID),
            [WalletConst.CoinID] = _wallet.GetAmount(WalletConst.CoinID),
        };
        foreach (var item in _player.MultiWareInventory.MultiItems)
            if (item.Ware != null) all[item.Ware.ID] = item.Amount;
        foreach (var ware in _player.Inventory.Wares) all[ware.ID] = 1;
        return all;
    }

    private void CountSpentBoosts()
    {
        var counts = Count();
        foreach (var (id, amount) in _lastCounts)
        {
            if (BoostKind.Find(id) == null || counts.GetValueOrDefault(id) >= amount) continue;
            if (IsPlaying()) Expect(id, -1);
            else reportFault($"{id} {amount} -> {counts.GetValueOrDefault(id)}, but no match is running");
        }
        _lastCounts = counts;
    }

    private void ResetLives()
    {
        _arrivedLives = 0;
        _grantedLives = 0;
        _arrivedMinutes = 0;
        _grantedMinutes = 0;
    }

    private void CountLives()
    {
        var lives = new SagaLives();
        lives.Deserialize(_lives.SagaLives!.Serialize());
        _arrivedLives += Math.Max(0, lives.CurrentLives - _lastLives.CurrentLives);
        var addedTicks = lives.InfiniteLivesEnd - Math.Max(_lastLives.InfiniteLivesEnd, GameClock.UtcNow.Ticks);
        _arrivedMinutes += TimeSpan.FromTicks(Math.Max(0, addedTicks)).TotalMinutes;
        _lastLives = lives;
    }

    private void Expect(Transaction purchase)
    {
        Expect(purchase.RewardData.RewardItems);
        if (purchase.PaymentData is WalletPaymentData price) Expect(price.Id, -price.Amount);
        if (!offers.TryUse(purchase))
            reportFault($"{string.Join(", ", purchase.RewardData.RewardItems)} for {purchase.PaymentData}: no tapped button offered this");
    }

    private void Expect(IEnumerable<RewardItem> rewards)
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
                // A perk can be owned only once.
                case RewardItemType.Boost when BoostKind.Find(reward.Id) is not { IsPerk: true } || _expected.GetValueOrDefault(reward.Id) == 0:
                    Expect(reward.Id, reward.Amount);
                    break;
                case RewardItemType.Lives:
                    _grantedLives += reward.Amount;
                    break;
                case RewardItemType.InfiniteLives:
                    _grantedMinutes += reward.Amount;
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
