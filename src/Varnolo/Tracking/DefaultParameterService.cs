/*
 * Supplies the player's id, balances and progress as a set of parameters, read afresh on each call
 * except for the id, which initialization stores.
 */
using Varnolo.Core.Services;
using Parameter = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking;

/// <inheritdoc cref="IDefaultParameterService"/>
internal sealed partial class DefaultParameterService() : BaseService(autoInitialize: true), IDefaultParameterService
{
    [Injected] private partial IPlayerFacts Player { get; }

    private string? _playerID;

    /// <summary>
    /// Boosts are joined as "[a, 2];[b, 1]". A NextLevel of 12 gives a SagaLevelMax of 11.
    /// </summary>
    public ParameterMap GetDefaultParameters() => new()
    {
        [Parameter.PlayerID] = _playerID,
        [Parameter.HCBalance] = Player.Gems,
        [Parameter.SCBalance] = Player.Coins,
        [Parameter.LivesBalance] = Player.Lives,
        [Parameter.BoostsBalance] = string.Join(';', Player.Boosts.Select(static boost => $"[{boost.Key}, {boost.Value}]")),
        [Parameter.StarsCollectedTotal] = Player.TotalStars,
        [Parameter.SagaLevelMax] = Player.NextLevel - 1,
    };

    protected override async Task OnInitialize()
    {
        // Has to finish before PlayerId is read. Until then, the id is reported as null.
        await Player.Initialize();
        _playerID = Player.PlayerId;
    }
}
