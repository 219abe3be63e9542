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

    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial ISagaService SagaService { get; }

    public GameType GameType => GameType.Saga;

    /// <summary>The prizes for every victory.</summary>
    public List<Prize> CommonWinPrizes { get; } = [];

    protected override GameParametersCondition GameParametersCondition => GameConditions.IsType(GameType);

    protected override List<Prize> GetPrizes(GameResults results) => GetPrizes(results.GetOpponentProfile<CharacterProfile>());

    protected override async Task OnInitialize()
    {
        GameEvent.OnLevelSettled += Claim;
        await Task.WhenAll(base.OnInitialize(), Rewards.Initialize(), Assets.Initialize(), SagaService.Initialize());
        SagaService.MainSaga.PrizeManager = this;
    }

    /// <summary>Grants the prizes at the end of a level.</summary>
    private void Claim(LevelOutcome outcome)
    {
        if (!outcome.IsWon || GameEvent.CurrentOpponent is not { } opponent) return;
        // Only the older board determines the prizes before the end.
        var prizes = FindPrizes(outcome.MatchId);
        if (prizes == null)
        {
            prizes = GetPrizes(opponent);
            RememberPrizes(outcome.MatchId, prizes);
        }
        ClaimPrizes(prizes);
    }

    private List<Prize> GetPrizes(CharacterProfile? opponent)
    {
        var levelPrizes = opponent == null ? [] : GetLevelPrizes(opponent.Level);
        var prizes = PrizeService.MixAndFilter(levelPrizes, opponent?.Prizes ?? [], CommonWinPrizes);
        Prize.SetPrizeSource(prizes, "Challenge", $"Won after Saga level {opponent?.Level}");
        // The modifiers add their prizes to this list.
        PrizeAffectSet.Pass(prizes);
        return prizes;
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
