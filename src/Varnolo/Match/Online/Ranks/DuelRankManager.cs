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

/// <summary>Is notified at the end of each duel, when the player's trophies have been updated.</summary>
public interface RankRedeemedListener
{
    void OnRankRedeemed();
}

/// <summary>
/// Tracks the player's place on the ladder. It consists of leagues (<see cref="DuelRank"/>), which are divided into steps (<see cref="SubRank"/>). A
/// <see cref="DuelSubRank"/> is a step together with its league. A duel in progress counts as lost until its result is known.
/// </summary>
public sealed partial class DuelRankManager() : BaseService(autoInitialize: true)
{
    private readonly List<RankRedeemedListener> _listeners = [];

    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial IResourceLoadTask<AssetRepository> Assets { get; }
    [Injected] private partial PvPManager PvPManager { get; }
    [Injected] private partial DuelSettlement Settlement { get; }

    public DuelRankList DuelRankList { get; private set; } = new([]);

    /// <summary>The player's trophies.</summary>
    public int Trophies => TestTrophies?.Current ?? CharacterManager.Player.Trophies;

    /// <summary>The highest number of trophies that the player has ever had.</summary>
    public int MostTrophies => TestTrophies?.Most ?? CharacterManager.Player.MostTrophies;

    /// <summary>Replaces the player's own trophies, to preview any place on the ladder.</summary>
    public (int Current, int Most)? TestTrophies { get; set; }

    /// <summary>The player's trophies before and after the last duel.</summary>
    internal (int Before, int After) LastDuel { get; private set; }

    internal int OpponentTrophies => PvPManager.Duel.OpponentProfile?.Trophies ?? Trophies;

    /// <summary>Returns the player's league.</summary>
    public DuelRank? GetDuelRank() => DuelRankList.GetDuelRank(Trophies);

    /// <summary>Returns the player's league and their step within it.</summary>
    public DuelSubRank GetDuelSubRank() => DuelRankList.GetDuelSubRank(Trophies);

    /// <summary>Counts the duel that is starting as lost, also in what others see. <see cref="EndDuel"/> corrects that.</summary>
    public void BeginDuel()
    {
        var trophies = Trophies;
        // Players can't lose more trophies than they have.
        var trophiesAfterLoss = Math.Max(0, trophies + LeaguesConfig.GetTrophyEarnedResult(isWin: false, trophies, OpponentTrophies));
        LastDuel = (trophies, trophiesAfterLoss);
        MultiplayerManager.Instance?.Identity.UpdateRank(trophiesAfterLoss);
    }

    /// <summary>Called with the player's trophies before and after the duel. Notifies the listeners.</summary>
    public void EndDuel(int before, int after)
    {
        LastDuel = (before, after);
        TriggerRankRedeemedListeners();
    }

    /// <summary>Returns all steps that the player has ever reached, including those from duels whose end they didn't see.</summary>
    public IEnumerable<DuelSubRank> GetReachedSteps() =>
        from league in DuelRankList.Ranks
        from step in league.Steps
        where step.MinTrophies <= CharacterManager.Player.MostTrophies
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
        var stepsOfLeagues = LeaguesConfig.Table.Steps.OfType<LeagueData>().Chunk(LeagueTable.StepsPerLeague);
        DuelRankList = new(stepsOfLeagues.Select(CreateLeague));
        Settlement.OnSettled += outcome => EndDuel(outcome.PreviousTotal, outcome.Total);
    }

    /// <summary>Creates a league from the rows of its steps in the table.</summary>
    /// <param name="steps">From lowest to highest.</param>
    private DuelRank CreateLeague(LeagueData[] steps)
    {
        var firstStep = steps[0].Number;
        var color = LeagueArt.GetColorScheme(firstStep).Top;
        return new()
        {
            Name = LeagueStanding.NameOfLeague(firstStep),
            ContextColor = color,
            Steps = [.. steps.Reverse().Select(step => new SubRank
            {
                Name = LeagueStanding.NameOf(step.Number),
                MinTrophies = LeagueStanding.FindStart(step.Number),
                ContextColor = color,
                RankUpPrizes = step.RankUpGems > 0 ? [CreatePrize(step)] : [],
            })],
        };
    }

    private Prize CreatePrize(LeagueData step)
    {
        var jewel = Assets.Resource!.GetStageasset<Currency>("jewel")!;
        return new(jewel.OfAmount(step.RankUpGems)) { Unique = true, UniqueId = $"duel_step_{step.Number}" };
    }
}
