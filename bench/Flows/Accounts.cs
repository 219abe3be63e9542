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
/// Tracks what the player should own: what they started with, were promised and have bought, minus prices and used boosts. The game's own
/// lists of promises and purchases only say what the player should get, never whether they got it.
/// </summary>
sealed class Accounts(Offers offers, Action<string> fault) : GachaManager.OpenGachaBoxListener
{
    private readonly Dictionary<string, long> _due = [];
    private readonly HashSet<string> _granted = [], _bought = [];
    private readonly List<string> _given = [], _shown = [];
    private Dictionary<string, RewardItem[]> _held = [];
    private Dictionary<string, long> _last = [];
    private SagaLives _lastLives = new();
    private string _lastDuel = "";
    private int _trophies, _levelGems;

    /// <summary>
    /// Lives refill by themselves and are lost in matches, so the total increase must be at least what the player was given.
    /// </summary>
    private double _newLives, _givenLives, _newMinutes, _givenMinutes;

    private IGameStateRecord _promises = null!;
    private IPaymentsDataProvider _payments = null!;
    private IWalletDataProvider _wallet = null!;
    private PlayerProfile _player = null!;
    private Lives _lives = null!;

    public int Chests { get; private set; }

    public int Purchases => _bought.Count;

    /// <summary>Whether a match is in progress, in which boosts can be used up.</summary>
    public required Func<bool> IsPlaying { get; init; }

    /// <summary>Called when the game has started. Everything that was counted before must still be there.</summary>
    public void Open()
    {
        _promises = (IGameStateRecord)GameServices.Find<IPendingRewards>()!;
        _payments = GameServices.Find<IPaymentsDataProvider>()!;
        _wallet = GameServices.Find<IWalletDataProvider>()!;
        _player = GameServices.Find<CharacterManager>()!.Player;
        _lives = GameServices.Find<Lives>()!;
        GameServices.Find<GachaManager>()!.AddOpenGachaBoxListener(this);
        _last = Count();
        // Leaving the level cost a life.
        if (_lastLives.ReservedLives > 0) _newLives++;
    }

    /// <summary>Accepts what the player owns now as correct.</summary>
    public void Accept()
    {
        _due.Clear();
        foreach (var (id, amount) in Count()) _due[id] = amount;
        foreach (var purchase in _payments.GetCompleteTransactions()) _bought.Add(purchase.Uid);
        _shown.Clear();
        BeginLevel();
        (_newLives, _givenLives, _newMinutes, _givenMinutes) = (0, 0, 0, 0);
        (_lastDuel, _trophies) = (_player.LastDuelId, _player.Trophies);
    }

    /// <summary>Called when a level has been settled, before it pays.</summary>
    public void BeginLevel()
    {
        offers.BeginLevel();
        _levelGems = 0;
    }

    void GachaManager.OpenGachaBoxListener.OnOpenGachaBox(IReadOnlyList<ChestDrawResult> results, GachaBoxOpener? opener)
    {
        Chests += results.Count;
        _shown.AddRange(results.SelectMany(static result => result.RarePrizes).Select(static prize => Write(prize.Prize.RewardItem!)));
    }

    /// <summary>Called after each frame, and when the game ends.</summary>
    /// <returns>Whether anything has changed.</returns>
    public bool Look()
    {
        var (heldBefore, before) = (_held, _last);
        var held = JsonConvert.DeserializeObject<Dictionary<string, RewardItem[]>>(_promises.Serialize())!;
        foreach (var (key, rewards) in _held)
            if (!held.ContainsKey(key) && _granted.Add(key)) Expect(rewards);
        _held = held;
        foreach (var purchase in _payments.GetCompleteTransactions())
            if (_bought.Add(purchase.Uid)) Expect(purchase);
        CountSpentBoosts();
        CountLives();
        if (_player.LastDuelId != _lastDuel && _player.Trophies > _trophies)
            Expect(WalletConst.CoinID, GameServices.Find<ILeagues>()!.GetCoinRewardForLeague(_player.Trophies));
        (_lastDuel, _trophies) = (_player.LastDuelId, _player.Trophies);
        return !heldBefore.Keys.SequenceEqual(_held.Keys) || !before.SequenceEqual(_last);
    }

    /// <summary>
    /// Returns what is missing or surplus, or an empty string if everything is correct. Differences are normal while the game is saving.
    /// </summary>
    /// <param name="isAtRest">Whether the game is showing nothing that the player receives only afterwards.</param>
    public string Compare(bool isAtRest)
    {
        var now = Count();
        var shown = new List<string>(_shown);
        var given = new List<string>(_given);
        shown.RemoveAll(given.Remove);
        var differences = new List<string>();
        foreach (var id in _due.Keys.Union(now.Keys))
            if (IsCounted(id) ? _due.GetValueOrDefault(id) != now.GetValueOrDefault(id) : !now.ContainsKey(id))
                differences.Add($"{id}: expected {_due.GetValueOrDefault(id)}, found {now.GetValueOrDefault(id)}");
        if (_givenLives > _newLives) differences.Add($"{_givenLives} lives were granted, but only {_newLives} have arrived");
        if (_givenMinutes > _newMinutes + .1) differences.Add($"{_givenMinutes} minutes of infinite lives were granted, but only {_newMinutes} have arrived");
        if (!isAtRest) return string.Join(", ", differences);
        differences.AddRange(_held.Keys.Select(static key => $"{key} was not granted"));
        if (_held.Count == 0) differences.AddRange(shown.Select(static reward => $"{reward} was shown but not granted"));
        if (_levelGems < offers.LevelGems) differences.Add($"a level paid {_levelGems} gems, but its button said {offers.LevelGems}");
        if (differences.Count == 0) (_newLives, _givenLives, _newMinutes, _givenMinutes) = (0, 0, 0, 0);
        return string.Join(", ", differences);
    }

    private static bool IsCounted(string id) => id is WalletConst.GemID or WalletConst.CoinID || BoostKind.Find(id) != null;

    private static string Write(RewardItem reward) => $"{reward.RewardItemType} {reward.Id} {reward.Amount}";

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
        var now = Count();
        foreach (var (id, amount) in _last)
        {
            if (BoostKind.Find(id) == null || now.GetValueOrDefault(id) >= amount) continue;
            if (IsPlaying()) Expect(id, -1);
            else fault($"{id} {amount} -> {now.GetValueOrDefault(id)}, but no match is running");
        }
        _last = now;
    }

    private void CountLives()
    {
        var now = new SagaLives();
        now.Deserialize(_lives.SagaLives!.Serialize());
        _newLives += Math.Max(0, now.CurrentLives - _lastLives.CurrentLives);
        var endless = now.InfiniteLivesEnd - Math.Max(_lastLives.InfiniteLivesEnd, GameClock.UtcNow.Ticks);
        _newMinutes += TimeSpan.FromTicks(Math.Max(0, endless)).TotalMinutes;
        _lastLives = now;
    }

    private void Expect(Transaction purchase)
    {
        Expect(purchase.RewardData.RewardItems);
        if (purchase.PaymentData is WalletPaymentData price) Expect(price.Id, -price.Amount);
        if (!offers.TryUse(purchase))
            fault($"{string.Join(", ", purchase.RewardData.RewardItems)} for {purchase.PaymentData}: no tapped button has offered this");
    }

    private void Expect(IEnumerable<RewardItem> rewards)
    {
        foreach (var reward in rewards)
        {
            _given.Add(Write(reward));
            switch (reward.RewardItemType)
            {
                case RewardItemType.Gem:
                    _levelGems += reward.Amount;
                    Expect(reward.Id, reward.Amount);
                    break;
                case RewardItemType.Coin:
                // A perk can be owned only once.
                case RewardItemType.Boost when BoostKind.Find(reward.Id) is not { IsPerk: true } || _due.GetValueOrDefault(reward.Id) == 0:
                    Expect(reward.Id, reward.Amount);
                    break;
                case RewardItemType.Lives:
                    _givenLives += reward.Amount;
                    break;
                case RewardItemType.InfiniteLives:
                    _givenMinutes += reward.Amount;
                    break;
                case RewardItemType.Cosmetic when reward.IsOwnedCosmetic:
                    Expect(WalletConst.GemID, GameServices.Find<ICosmeticItemsConfigProvider>()!.Data.GetGemConversion(reward.Id));
                    break;
                case RewardItemType.Cosmetic:
                    _due[reward.Id] = 1;
                    break;
            }
        }
    }

    private void Expect(string id, long amount) => _due[id] = _due.GetValueOrDefault(id) + amount;
}
