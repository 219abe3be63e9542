using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Players;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;

namespace Varnolo.Economy.Rewards;

/// <summary>Takes a boost from the player's stock whenever it is played in a match. Perks stay.</summary>
public sealed class BoostConsumptionService() : BaseService(autoInitialize: true), IMoveListener
{
    private PlayerProfileLoader _playerProfileLoader = null!;
    private IBoardGameService _boardGameService = null!;
    private ISaveGame _saveGame = null!;
    private PlayerProfile _playerProfile = null!;

    public bool IsBusy => false;

    public string MoveListenerType => MoveType.All;

    public void OnMove(ProcessedMove processedMove)
    {
        if (processedMove.MovePlayed.MoveData is not BoostMoveData move || _boardGameService.VarnoloCoreService?.TryGetMatchParameters(out var match) != true || match?.PlayerId != move.PlayerId) return;
        var id = GameParameterOperations.ConvertBoostTypeToBoostId(move.BoostType);
        var boost = _playerProfile.MultiWareInventory.GetMultiWareContents<Powerup>().Find(powerup => powerup.ID == id);
        if (boost == null || !_playerProfile.HasPowerupAvailable(boost)) return;
        _playerProfile.ConsumePowerup(boost);
        _saveGame.ScheduleSave();
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _playerProfileLoader);
        dependencyResolver.Inject(out _boardGameService);
        dependencyResolver.Inject(out _saveGame);
    }

    protected override async Task OnInitialize()
    {
        _playerProfile = await _playerProfileLoader.Initialize();
        _boardGameService.RegisterMoveListener(this);
    }
}
