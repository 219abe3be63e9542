using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Duels;
using Varnolo.Match.Online.Identity;
using Varnolo.Players;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Prizes;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Online.Ranks;

public interface RankRedeemedListener
{
    void OnRankRedeemed();
}

/// <summary>
/// Follows the player up and down the ladder, whose steps are those of the leagues' table. While a duel is played it counts
/// as left; how it ends puts that right.
/// </summary>
public sealed partial class DuelRankManager() : BaseService(autoInitialize: true)
{
    private const int LongestClimb = 100;

    private readonly List<RankRedeemedListener> _listeners = [];

    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial IResourceLoadTask<AssetRepository> Assets { get; }
    [Injected] private partial PvPManager PvPManager { get; }
    [Injected] private partial DuelSettlement Settlement { get; }

    /// <summary>Before the last duel, and after it.</summary>
    private int _heldRank, _newRank;

    public DuelRankList DuelRankList { get; private set; } = new([]);

    /// <summary>Trophies are the one number that counts.</summary>
    public int Rank => TestRanks?.Rank ?? CharacterManager.Player.Trophies;

    /// <summary>The most there have ever been.</summary>
    public int MaxRank => TestRanks?.MaxRank ?? CharacterManager.Player.MostTrophies;

    /// <summary>Shown in place of the player's own, to look at any place on the ladder.</summary>
    public (int Rank, int MaxRank)? TestRanks { get; set; }

    private int OpponentRank => PvPManager.Duel.OpponentProfile?.Trophies ?? Rank;

    public DuelRank? GetDuelRank() => DuelRankList.GetDuelRank(Rank);

    public DuelSubRank GetDuelSubRank() => DuelRankList.GetDuelSubRank(Rank);

    /// <summary>What winning the duel is worth; how well it was played makes no difference.</summary>
    public int GetWinRankChange() => LeaguesConfig.GetTrophyEarnedResult(isWin: true, Rank, OpponentRank);

    /// <summary>What leaving the duel costs, as every loss does; never more than there is.</summary>
    public int GetLossRankChange(int rank) => Math.Max(-rank, LeaguesConfig.GetTrophyEarnedResult(isWin: false, rank, OpponentRank));

    /// <summary>A duel begins. Others see the player where he would stand if he left it.</summary>
    public void HoldRank()
    {
        _heldRank = Rank;
        _newRank = _heldRank + GetLossRankChange(_heldRank);
        MultiplayerManager.Instance?.Identity.UpdateRank(_newRank);
    }

    /// <summary>The duel has ended, and this is what came of it.</summary>
    public void RedeemRank(int before, int after)
    {
        _heldRank = before;
        _newRank = after;
        TriggerRankRedeemedListeners();
    }

    /// <summary>The steps that the last duel has led up, in the order of climbing.</summary>
    public List<DuelSubRank> GetAdvancedDuelSubRanks()
    {
        var steps = new List<DuelSubRank>();
        if (_newRank <= _heldRank || DuelRankList.AreInSameRank(_heldRank, _newRank)) return steps;
        var step = DuelRankList.GetDuelSubRank(_heldRank);
        var target = DuelRankList.GetDuelSubRank(_newRank);
        while (steps.Count < LongestClimb && !ReferenceEquals(step.SubRank, target.SubRank))
        {
            step = DuelRankList.GetNextDuelSubRank(step);
            if (step.SubRank == null) break;
            steps.Add(step);
        }
        return steps;
    }

    /// <summary>The steps on which the player has ever stood, though he may not have seen the end of the duel that led there.</summary>
    public IEnumerable<DuelSubRank> GetReachedDuelSubRanks() =>
        from league in DuelRankList.Ranks
        from step in league.SubRanks
        where step.BaseValue <= CharacterManager.Player.MostTrophies
        select new DuelSubRank(league, step);

    public void AddRankRedeemedListener(RankRedeemedListener listener)
    {
        if (!_listeners.Contains(listener)) _listeners.Add(listener);
    }

    public void RemoveRankRedeemedListener(RankRedeemedListener listener) => _listeners.Remove(listener);

    public void TriggerRankRedeemedListeners()
    {
        foreach (var listener in _listeners.ToArray()) listener.OnRankRedeemed();
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(CharacterManager.Initialize(), Assets.Initialize(), LeaguesConfig.Instance.Initialize());
        var jewel = Assets.Resource!.GetStageasset<Currency>("jewel")!;
        DuelRankList = new(LeaguesConfig.Table.Steps.OfType<LeagueData>().Chunk(LeagueTable.StepsPerLeague).Select(steps => new DuelRank
        {
            RankName = LeagueStanding.NameOfLeague(steps[0].League),
            ContextColor = LeagueArt.CoatOf(steps[0].League).Top,
            SubRanks = [.. steps.Reverse().Select(step => new SubRank
            {
                SubRankName = LeagueStanding.NameOf(step.League),
                BaseValue = LeagueStanding.FindStart(step.League),
                ContextColor = LeagueArt.CoatOf(steps[0].League).Top,
                RankUpPrizes = step.RankUpGems > 0 ? [new Prize(jewel.OfAmount(step.RankUpGems)) { Unique = true, UniqueId = $"duel_step_{step.League}" }] : [],
            })],
        }));
        Settlement.OnSettled += outcome => RedeemRank(outcome.Before, outcome.Total);
    }
}
