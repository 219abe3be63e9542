using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Games;
using Varnolo.Players;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Prizes;
using Varnolo.Players.Profiles;

namespace Varnolo.Economy.LevelPrizes;

/// <summary>The prizes of the saga's levels beyond their usual gems: those of the table, once for each level, and those that the opponent carries.</summary>
public sealed class ChallengePrizeManager : PrizeManager
{
    private IRewardsConfigProvider _rewards = null!;
    private IResourceLoadTask<AssetRepository> _assets = null!;
    private CharacterManager _characterManager = null!;
    private GameEvent _gameEvent = null!;

    public GameType GameType => GameType.Saga;

    /// <summary>Given for every victory.</summary>
    public List<Prize> CommonWinPrizes { get; } = [];

    protected override GameParametersCondition GameParametersCondition => GameConditions.IsType(GameType);

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        base.ResolveDependencies(dependencyResolver);
        dependencyResolver.Inject(out _rewards);
        dependencyResolver.Inject(out _assets);
        dependencyResolver.Inject(out _characterManager);
        dependencyResolver.Inject(out _gameEvent);
    }

    protected override List<Prize> GetPrizes(GameResults results)
    {
        var challenger = results.GetOpponentProfile<CharacterProfile>();
        var prizes = PrizeService.MixAndFilter([[.. challenger == null ? [] : GetLevelPrizes(challenger.Level), .. challenger?.Prizes ?? [], .. CommonWinPrizes]]);
        Prize.SetPrizeSource(prizes, "Challenge", $"Won after Saga level {challenger?.Level}");
        PrizeAffectSet.Pass(prizes);
        return prizes;
    }

    protected override async Task OnInitialize()
    {
        _gameEvent.OnLevelSettled += Claim;
        await Task.WhenAll(base.OnInitialize(), _rewards.Initialize(), _assets.Initialize());
    }

    /// <summary>The end of a level pays. A match of the newer board tells no results, so they are put together here.</summary>
    private void Claim(LevelOutcome outcome)
    {
        if (!outcome.IsWon || _gameEvent.CurrentOpponent is not { } opponent) return;
        var results = new GameResults
        {
            Parameters = new() { GameId = outcome.MatchId, Type = GameType, Level = outcome.Level, HasPreviouslyCompleted = outcome.StarsBefore > 0 },
            Winner = new(_characterManager.Player, 0, 0, 0, outcome.Points, (Rank)outcome.Stars),
            Losers = [new(opponent, 0, 0, 0, 0, Rank.None)],
        };
        if (!IsPrepared(outcome.MatchId)) OnGameResultPreparation(results);
        ClaimPrizes(results);
    }

    private IEnumerable<Prize> GetLevelPrizes(int level) =>
        from reward in _rewards.GetLevelReward(level)
        where reward.RewardType == RewardType.Jewel
        select new Prize(_assets.Resource!.GetStageasset<Currency>("jewel")!.OfAmount(reward.Amount))
        {
            Unique = reward.Unique,
            UniqueId = string.IsNullOrEmpty(reward.ID) ? $"unique_jewel_level_{level}" : reward.ID,
        };
}
