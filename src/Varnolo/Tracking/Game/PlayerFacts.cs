using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;

namespace Varnolo.Tracking.Game;

/// <summary>Looks up what reports tell of the player where the game keeps it.</summary>
public sealed class PlayerFacts() : BaseService(autoInitialize: false), IPlayerFacts
{
    private const string MainSaga = "Challenge";

    private PlayerProfileLoader _playerProfileLoader = null!;
    private PlayerProfile _player = new();

    public string? PlayerId => _player.PlayerId;
    public int Gems => (int)_player.Jewels;
    public int Coins => (int)_player.Coins;
    public string? PerkEquipped => _player.Loadout.Perk?.ID;
    public int NextLevel => _player.ChallengeLevel;
    public int OnlineMatchesPlayed => (int)_player.MultiplayerMatchesPlayed;
    public int CompletedPurchases => _player.PurchaseProfile.TotalPurchaseCount;
    public int Sessions => _player.TotalSessionCount;
    public TrackingData? TrackingData => _player.TrackingData;

    public IEnumerable<KeyValuePair<string, int>> Boosts =>
        from item in _player.MultiWareInventory.MultiItems
        let powerup = item.Ware?.GetContent<Powerup>()
        where powerup is { IsBoost: true }
        select KeyValuePair.Create(powerup.ID, item.Amount);

    public int? GetTimesPlayed(int level) =>
        _player.GetCharacterNodeProgressSet(MainSaga)?.ChallengerRanks.Find(progress => progress.Level == level)?.NumberOfTimesPlayed;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _playerProfileLoader);

    protected override async Task OnInitialize() => _player = await _playerProfileLoader.Initialize();
}
