using Varnolo.Core.Services;
using P = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking;

/// <inheritdoc cref="IDefaultParameterService"/>
public sealed class DefaultParameterService() : BaseService(autoInitialize: true), IDefaultParameterService
{
    private IPlayerFacts _player = null!;
    private string? _playerID;

    public ParameterMap GetDefaultParameters() => new()
    {
        [P.PlayerID] = _playerID,
        [P.HCBalance] = _player.Gems,
        [P.SCBalance] = _player.Coins,
        [P.LivesBalance] = _player.Lives,
        [P.BoostsBalance] = string.Join(';', _player.Boosts.Select(static boost => $"[{boost.Key}, {boost.Value}]")),
        [P.StarsCollectedTotal] = _player.TotalStars,
        [P.SagaLevelMax] = _player.NextLevel - 1,
    };

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _player);

    protected override async Task OnInitialize()
    {
        await _player.Initialize();
        _playerID = _player.PlayerId;
    }
}
