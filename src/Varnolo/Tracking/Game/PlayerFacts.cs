/*
 * Answers questions about the player by forwarding each read to an injected service or to the
 * loaded profile, without caching results. OnInitialize swaps the empty starting profile for the
 * loaded one. TrackingManager awaits that before it sets IsValid, but its LogAtAnyTime reads
 * balances and boosts even earlier, so a getter that throws before loading would lose that event.
 */
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Payments;
using Varnolo.Players;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;

namespace Varnolo.Tracking.Game;

/// <summary>Collects the player's data for reports from other services.</summary>
internal sealed partial class PlayerFacts() : BaseService(autoInitialize: false), IPlayerFacts
{
    [Injected] private partial PlayerProfileLoader PlayerProfileLoader { get; }
    [Injected] private partial SaveGameManager SaveGameManager { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial Lives PlayerLives { get; }
    [Injected] private partial IPaymentsDataProvider Payments { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }

    /// <summary>
    /// Starts as an empty profile rather than null, so the properties below can be read before
    /// OnInitialize has finished.
    /// </summary>
    private PlayerProfile _player = new();

    public string? PlayerId => _player.PlayerId;
    public int Gems => PlayerState.Wallet.GetAmount(WalletConst.GemID);
    public int Coins => PlayerState.Wallet.GetAmount(WalletConst.CoinID);
    public int Lives => PlayerLives.Count;
    public bool HasInfiniteLives => PlayerLives.IsInfinite;
    public string? PerkEquipped => _player.Loadout.Perk?.ID;
    public int TotalStars => PlayerState.TotalStars;
    public int NextLevel => PlayerState.NextLevel;
    public int OnlineMatchesPlayed => (int)_player.MultiplayerMatchesPlayed;
    /// <summary>
    /// The feature is checked on each read, so the count follows whichever source is currently
    /// selected.
    /// </summary>
    public int CompletedPurchases =>
        Features.GetFeatureState("paymentsSaveRework") ? Payments.TotalIAPTransactions : _player.PurchaseProfile.TotalPurchaseCount;
    public int Sessions => _player.TotalSessionCount;
    public int DaysSinceFirstJoining => SaveGameManager.PlayerSessionData.GetNumberOfDaysSinceFirstJoining();
    public TrackingData? TrackingData => _player.TrackingData;

    /// <summary>
    /// Items without a powerup, and powerups that aren't boosts, are skipped. Entries aren't
    /// merged: two items with the same id give two pairs.
    /// </summary>
    public IEnumerable<KeyValuePair<string, int>> Boosts =>
        from item in _player.MultiWareInventory.MultiItems
        let powerup = item.Ware?.GetContent<Powerup>()
        where powerup is { IsBoost: true }
        select KeyValuePair.Create(powerup.ID, item.Amount);

    public int? GetTimesPlayed(int level) => PlayerState.GetAttempts(level);

    protected override async Task OnInitialize()
    {
        // If this throws, the profile below isn't loaded and the empty one stays in use.
        await PlayerState.Wallet.Initialize();
        _player = await PlayerProfileLoader.Initialize();
    }
}
