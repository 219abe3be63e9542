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
public sealed class PlayerFacts() : BaseService(autoInitialize: false), IPlayerFacts
{
    private PlayerProfileLoader _playerProfileLoader = null!;
    private SaveGameManager _saveGame = null!;
    private IWalletDataProvider _wallet = null!;
    private Lives _lives = null!;
    private IPaymentsDataProvider _purchases = null!;
    private IFeaturesConfigProvider _features = null!;
    private PlayerProfile _player = new();

    public string? PlayerId => _player.PlayerId;
    public int Gems => _wallet.GetAmount(WalletConst.GemID);
    public int Coins => _wallet.GetAmount(WalletConst.CoinID);
    public int Lives => _lives.Count;
    public bool HasInfiniteLives => _lives.IsInfinite;
    public string? PerkEquipped => _player.Loadout.Perk?.ID;
    public int TotalStars => new SagaProgressionFacade(_saveGame.MainSagaProgression).GetTotalStars();
    public int NextLevel => _saveGame.NextLevel;
    public int OnlineMatchesPlayed => (int)_player.MultiplayerMatchesPlayed;
    public int CompletedPurchases => _features.GetFeatureState("paymentsSaveRework") ? _purchases.TotalIAPTransactions : _player.PurchaseProfile.TotalPurchaseCount;
    public int Sessions => _player.TotalSessionCount;
    public int DaysSinceFirstJoining => _saveGame.PlayerSessionData.GetNumberOfDaysSinceFirstJoining();
    public TrackingData? TrackingData => _player.TrackingData;

    public IEnumerable<KeyValuePair<string, int>> Boosts =>
        from item in _player.MultiWareInventory.MultiItems
        let powerup = item.Ware?.GetContent<Powerup>()
        where powerup is { IsBoost: true }
        select KeyValuePair.Create(powerup.ID, item.Amount);

    public int? GetTimesPlayed(int level) => _player.GetCharacterNodeProgressSet(SaveGameManager.CHALLENGER_PROGRESS_ID)?
        .ChallengerRanks.Find(progress => progress.Level == level)?.NumberOfTimesPlayed;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _playerProfileLoader);
        dependencyResolver.Inject(out _saveGame);
        dependencyResolver.Inject(out _wallet);
        dependencyResolver.Inject(out _lives);
        dependencyResolver.Inject(out _purchases);
        dependencyResolver.Inject(out _features);
    }

    protected override async Task OnInitialize()
    {
        await _wallet.Initialize();
        _player = await _playerProfileLoader.Initialize();
    }
}
