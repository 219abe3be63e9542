using Varnolo.Core.Services;
using P = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking;

/// <inheritdoc cref="IDefaultParameterService"/>
internal sealed partial class DefaultParameterService() : BaseService(autoInitialize: true), IDefaultParameterService
{
    [Injected] private partial IPlayerFacts Player { get; }

    private string? _playerID;

    public ParameterMap GetDefaultParameters() => new()
    {
        [P.PlayerID] = _playerID,
        [P.HCBalance] = Player.Gems,
        [P.SCBalance] = Player.Coins,
        [P.LivesBalance] = Player.Lives,
        [P.BoostsBalance] = string.Join(';', Player.Boosts.Select(static boost => $"[{boost.Key}, {boost.Value}]")),
        [P.StarsCollectedTotal] = Player.TotalStars,
        [P.SagaLevelMax] = Player.NextLevel - 1,
    };

    protected override async Task OnInitialize()
    {
        await Player.Initialize();
        _playerID = Player.PlayerId;
    }
}
