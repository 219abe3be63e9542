using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Duels;
using Varnolo.Players;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Prizes;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Online.Ranks;

public interface RankRedeemedListener
{
    void OnRankRedeemed();
}

/// <summary>Follows the player up and down the ladder, whose steps are those of the leagues' table.</summary>
public sealed partial class DuelRankManager() : BaseService(autoInitialize: true)
{
    private const int LongestClimb = 100;

    private readonly List<RankRedeemedListener> _listeners = [];

    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial IResourceLoadTask<AssetRepository> Assets { get; }
    [Injected] private partial DuelSettlement Settlement { get; }

    private int _heldRank, _newRank;

    public DuelRankList DuelRankList { get; private set; } = new([]);

    /// <summary>Trophies are the one number that counts.</summary>
    public int Rank => CharacterManager.Player.Trophies;

    public DuelRank? GetDuelRank() => DuelRankList.GetDuelRank(Rank);

    public DuelSubRank GetDuelSubRank() => DuelRankList.GetDuelSubRank(Rank);

    /// <summary>The steps that the last duel has led up, in the order of climbing.</summary>
    public List<DuelSubRank> GetAdvancedDuelSubRanks()
    {
        var steps = new List<DuelSubRank>();
        if (_newRank <= _heldRank || DuelRankList.AreInSameRank(_heldRank, _newRank)) return steps;
        var (step, target) = (DuelRankList.GetDuelSubRank(_heldRank), DuelRankList.GetDuelSubRank(_newRank));
        while (steps.Count < LongestClimb && !ReferenceEquals(step.SubRank, target.SubRank))
        {
            step = DuelRankList.GetNextDuelSubRank(step);
            if (step.SubRank == null) break;
            steps.Add(step);
        }
        return steps;
    }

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
        DuelRankList = new(LeaguesConfig.Table.Steps.OfType<LeagueData>().Chunk(LeagueTable.StepsPerLeague).Select((steps, league) => new DuelRank
        {
            RankName = LeagueStanding.NameOfLeague(steps[0].League),
            ContextColor = LeagueArt.Coats[Math.Min(league, LeagueArt.Coats.Length - 1)].Top,
            SubRanks = [.. steps.Reverse().Select(step => new SubRank
            {
                SubRankName = LeagueStanding.NameOf(step.League),
                BaseValue = LeagueStanding.FindStart(step.League),
                ContextColor = LeagueArt.Coats[Math.Min(league, LeagueArt.Coats.Length - 1)].Top,
                RankUpPrizes = step.RankUpGems > 0 ? [new Prize(jewel.OfAmount(step.RankUpGems)) { Unique = true, UniqueId = $"duel_step_{step.League}" }] : [],
            })],
        }));
        Settlement.OnSettled += OnSettled;
    }

    private void OnSettled(DuelOutcome outcome)
    {
        (_heldRank, _newRank) = (outcome.Before, outcome.Total);
        TriggerRankRedeemedListeners();
    }
}
