using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Players;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;

namespace Varnolo.Economy.Rewards;

/// <summary>
/// Removes a boost from the player's stock when it's used in a match, and gives it back if the referee rejects it. Perks aren't consumed,
/// and boosts lent by a tutorial are used up first.
/// </summary>
internal sealed partial class BoostConsumptionService() : BaseService(autoInitialize: true), IMoveListener
{
    [Injected] private partial PlayerProfileLoader PlayerProfileLoader { get; }
    [Injected] private partial IBoardGameService BoardGameService { get; }
    [Injected] private partial ISaveGame SaveGame { get; }

    private readonly HashSet<string?> _lentBoosts = [];
    private PlayerProfile _playerProfile = null!;

    public bool IsBusy => false;

    public string MoveListenerType => MoveType.All;

    public void OnMove(ProcessedMove processedMove)
    {
        switch (processedMove.MovePlayed.MoveData)
        {
            case StartMatchMoveData start:
                _lentBoosts.Clear();
                _lentBoosts.UnionWith(start.MatchParameters.FindLentBoosts());
                break;
            case ContinueMoveData { IsCorrection: true } or EndMatchMoveData:
                ReturnRejectedBoosts();
                break;
            case BoostMoveData move when IsByPlayer(move):
                Consume(move.BoostType);
                break;
        }
    }

    private bool IsByPlayer(BoostMoveData move) =>
        BoardGameService.VarnoloCoreService?.TryGetMatchParameters(out var match) == true && match?.PlayerId == move.PlayerId;

    private void Consume(string? boostType)
    {
        if (_lentBoosts.Remove(boostType)) return;
        var boostId = GameParameterOperations.ConvertBoostTypeToBoostId(boostType);
        var boost = _playerProfile.MultiWareInventory.GetMultiWareContents<Powerup>().Find(owned => owned.ID == boostId);
        if (boost == null || !_playerProfile.HasPowerupAvailable(boost)) return;
        _playerProfile.ConsumePowerup(boost);
        SaveGame.ScheduleSave();
    }

    /// <summary>Gives back boosts that are missing from the referee's record of the match, since they had no effect.</summary>
    private void ReturnRejectedBoosts()
    {
        if (_playerProfile.SpentBoosts is not { Boosts.Count: > 0 } spent) return;
        if (BoardGameService.VarnoloCoreService?.TryGetCurrentMatchData(out var match) != true) return;
        if (match!.MatchParameters.MatchId != spent.MatchId) return;
        var playedBoosts = (
            from round in match.PlayedRounds
            from turn in round.Turns
            from move in turn.Moves
            let boost = move.MovePlayed.MoveData as BoostMoveData
            where boost?.PlayerId == match.MatchParameters.PlayerId
            select GameParameterOperations.ConvertBoostTypeToBoostId(boost.BoostType)).ToList();
        foreach (var boost in spent.Boosts.ToArray())
        {
            // If a boost was used several times, each move in the record accounts for one of them.
            if (playedBoosts.Remove(boost)) continue;
            _playerProfile.ReturnBoost(boost);
            SaveGame.ScheduleSave();
        }
    }

    protected override async Task OnInitialize()
    {
        _playerProfile = await PlayerProfileLoader.Initialize();
        BoardGameService.RegisterMoveListener(this);
    }
}
