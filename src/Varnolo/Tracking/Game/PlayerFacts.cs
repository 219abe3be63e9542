using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Payments;
using Varnolo.Players;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;

namespace Varnolo.Tracking.Game;

/// <summary>Looks up what reports tell of the player where the game keeps it.</summary>
public sealed partial class PlayerFacts() : BaseService(autoInitialize: false), IPlayerFacts
{
    [Injected] private partial PlayerProfileLoader PlayerProfileLoader { get; }
    [Injected] private partial SaveGameManager SaveGameManager { get; }
    [Injected] private partial IWalletDataProvider Wallet { get; }
    [Injected] private partial Lives PlayerLives { get; }
    [Injected] private partial IPaymentsDataProvider Payments { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }

    private PlayerProfile _player = new();

    public string? PlayerId => _player.PlayerId;
    public int Gems => Wallet.GetAmount(WalletConst.GemID);
    public int Coins => Wallet.GetAmount(WalletConst.CoinID);
    public int Lives => PlayerLives.Count;
    public bool HasInfiniteLives => PlayerLives.IsInfinite;
    public string? PerkEquipped => _player.Loadout.Perk?.ID;
    public int TotalStars => new SagaProgressionFacade(SaveGameManager.MainSagaProgression).GetTotalStars();
    public int NextLevel => SaveGameManager.NextLevel;
    public int OnlineMatchesPlayed => (int)_player.MultiplayerMatchesPlayed;
    public int CompletedPurchases => Features.GetFeatureState("paymentsSaveRework") ? Payments.TotalIAPTransactions : _player.PurchaseProfile.TotalPurchaseCount;
    public int Sessions => _player.TotalSessionCount;
    public int DaysSinceFirstJoining => SaveGameManager.PlayerSessionData.GetNumberOfDaysSinceFirstJoining();
    public TrackingData? TrackingData => _player.TrackingData;

    public IEnumerable<KeyValuePair<string, int>> Boosts =>
        from item in _player.MultiWareInventory.MultiItems
        let powerup = item.Ware?.GetContent<Powerup>()
        where powerup is { IsBoost: true }
        select KeyValuePair.Create(powerup.ID, item.Amount);

    public int? GetTimesPlayed(int level) => _player.GetCharacterNodeProgressSet(SaveGameManager.CHALLENGER_PROGRESS_ID)?
        .ChallengerRanks.Find(progress => progress.Level == level)?.NumberOfTimesPlayed;

    protected override async Task OnInitialize()
    {
        await Wallet.Initialize();
        _player = await PlayerProfileLoader.Initialize();
    }
}
