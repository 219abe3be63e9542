using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Prizes;
using Varnolo.Players.Profiles;

namespace Varnolo.Economy.LevelPrizes;

/// <summary>
/// Grants a level's prizes on top of its usual gems: those in the table, the opponent's and the common ones. By default, those
/// in the table can be won only once.
/// </summary>
public sealed partial class ChallengePrizeManager : PrizeManager
{
    [Injected] private partial IRewardsConfigProvider Rewards { get; }
    [Injected] private partial IResourceLoadTask<AssetRepository> Assets { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial ISagaService SagaService { get; }

    public GameType GameType => GameType.Saga;

    /// <summary>The prizes for every victory.</summary>
    public List<Prize> CommonWinPrizes { get; } = [];

    protected override GameParametersCondition GameParametersCondition => GameConditions.IsType(GameType);

    protected override List<Prize> GetPrizes(GameResults results)
    {
        var challenger = results.GetOpponentProfile<CharacterProfile>();
        var levelPrizes = challenger == null ? [] : GetLevelPrizes(challenger.Level);
        var prizes = PrizeService.MixAndFilter(levelPrizes, challenger?.Prizes ?? [], CommonWinPrizes);
        Prize.SetPrizeSource(prizes, "Challenge", $"Won after Saga level {challenger?.Level}");
        PrizeAffectSet.Pass(prizes);
        return prizes;
    }

    protected override async Task OnInitialize()
    {
        GameEvent.OnLevelSettled += Claim;
        await Task.WhenAll(base.OnInitialize(), Rewards.Initialize(), Assets.Initialize(), SagaService.Initialize());
        SagaService.MainSaga.PrizeManager = this;
    }

    /// <summary>Grants the prizes at the end of a level. Matches on the newer board provide no results, so this method builds them.</summary>
    private void Claim(LevelOutcome outcome)
    {
        if (!outcome.IsWon || GameEvent.CurrentOpponent is not { } opponent) return;
        var results = new GameResults
        {
            Parameters = new() { GameId = outcome.MatchId, Type = GameType, Level = outcome.Level, HasPreviouslyCompleted = outcome.StarsBefore > 0 },
            Winner = new() { Profile = CharacterManager.Player, RankValue = outcome.Points, Rank = (Rank)outcome.Stars },
            Losers = [new() { Profile = opponent, Rank = Rank.None }],
        };
        if (!IsPrepared(outcome.MatchId)) OnGameResultPreparation(results);
        ClaimPrizes(results);
    }

    private IEnumerable<Prize> GetLevelPrizes(int level) =>
        from reward in Rewards.GetLevelReward(level)
        where reward.RewardType == RewardType.Jewel
        select new Prize(Assets.Resource!.GetStageasset<Currency>("jewel")!.OfAmount(reward.Amount))
        {
            Unique = reward.Unique,
            UniqueId = string.IsNullOrEmpty(reward.ID) ? $"unique_jewel_level_{level}" : reward.ID,
        };
}
