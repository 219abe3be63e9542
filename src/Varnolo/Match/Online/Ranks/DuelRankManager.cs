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
/// Tracks the player's place on the ladder. It consists of leagues (<see cref="DuelRank"/>), which are divided into steps (<see cref="SubRank"/>). A
/// <see cref="DuelSubRank"/> is a place: a league and one of its steps. A duel in progress counts as lost until its result is known.
/// <para>A rank that is a number, such as <see cref="Rank"/>, is a number of trophies.</para>
/// </summary>
public sealed partial class DuelRankManager() : BaseService(autoInitialize: true)
{
    private const int MaxClimbedSteps = 100;

    private readonly List<RankRedeemedListener> _listeners = [];

    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial IResourceLoadTask<AssetRepository> Assets { get; }
    [Injected] private partial PvPManager PvPManager { get; }
    [Injected] private partial DuelSettlement Settlement { get; }

    /// <summary>The player's trophies before and after the last duel.</summary>
    private int _trophiesBefore, _trophiesAfter;

    public DuelRankList DuelRankList { get; private set; } = new([]);

    /// <summary>The player's trophies. Their league is <see cref="GetDuelRank"/>.</summary>
    public int Rank => Trophies;

    /// <summary>The highest number of trophies that the player has ever had.</summary>
    public int MaxRank => TestTrophies?.Most ?? CharacterManager.Player.MostTrophies;

    /// <summary>Replaces the player's own trophies, to preview any place on the ladder.</summary>
    public (int Current, int Most)? TestTrophies { get; set; }

    private int Trophies => TestTrophies?.Current ?? CharacterManager.Player.Trophies;

    private int OpponentTrophies => PvPManager.Duel.OpponentProfile?.Trophies ?? Trophies;

    /// <summary>Returns the player's league.</summary>
    public DuelRank? GetDuelRank() => DuelRankList.GetDuelRank(Trophies);

    /// <summary>Returns the player's league and their step within it.</summary>
    public DuelSubRank GetDuelSubRank() => DuelRankList.GetDuelSubRank(Trophies);

    /// <summary>Returns how many trophies winning the duel earns, no matter how well it was played.</summary>
    public int GetWinRankChange() => LeaguesConfig.GetTrophyEarnedResult(isWin: true, Trophies, OpponentTrophies);

    /// <summary>Returns how many trophies losing or leaving the duel costs, as a negative number. Players can't lose more than they have.</summary>
    /// <param name="trophies">The player's trophies before the duel.</param>
    public int GetLossRankChange(int trophies) => Math.Max(-trophies, LeaguesConfig.GetTrophyEarnedResult(isWin: false, trophies, OpponentTrophies));

    /// <summary>Provisionally counts the duel that is starting as lost, also in what others see. <see cref="RedeemRank"/> corrects that at its end.</summary>
    public void HoldRank()
    {
        _trophiesBefore = Trophies;
        _trophiesAfter = _trophiesBefore + GetLossRankChange(_trophiesBefore);
        MultiplayerManager.Instance?.Identity.UpdateRank(_trophiesAfter);
    }

    /// <summary>Remembers the player's trophies before and after a duel that has ended, and notifies the listeners.</summary>
    public void RedeemRank(int before, int after)
    {
        _trophiesBefore = before;
        _trophiesAfter = after;
        TriggerRankRedeemedListeners();
    }

    /// <summary>Returns the places that the player reached in the last duel, from lowest to highest.</summary>
    public List<DuelSubRank> GetAdvancedDuelSubRanks()
    {
        var reachedPlaces = new List<DuelSubRank>();
        if (_trophiesAfter <= _trophiesBefore) return reachedPlaces;
        var place = DuelRankList.GetDuelSubRank(_trophiesBefore);
        var newPlace = DuelRankList.GetDuelSubRank(_trophiesAfter);
        while (reachedPlaces.Count < MaxClimbedSteps && !ReferenceEquals(place.SubRank, newPlace.SubRank))
        {
            place = DuelRankList.GetNextDuelSubRank(place);
            var isAboveLadder = place.SubRank == null;
            if (isAboveLadder) break;
            reachedPlaces.Add(place);
        }
        return reachedPlaces;
    }

    /// <summary>Returns all places that the player has ever reached, including those from duels whose end they didn't see.</summary>
    public IEnumerable<DuelSubRank> GetReachedPlaces() =>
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
        var stepsOfLeagues = LeaguesConfig.Table.Steps.OfType<LeagueData>().Chunk(LeagueTable.StepsPerLeague);
        DuelRankList = new(stepsOfLeagues.Select(CreateLeague));
        Settlement.OnSettled += outcome => RedeemRank(outcome.PreviousTotal, outcome.Total);
    }

    /// <summary>Creates a league from the rows of its steps in the table.</summary>
    /// <param name="steps">From lowest to highest.</param>
    private DuelRank CreateLeague(LeagueData[] steps)
    {
        var firstStep = steps[0].Number;
        var color = LeagueArt.GetColorScheme(firstStep).Top;
        return new()
        {
            RankName = LeagueStanding.NameOfLeague(firstStep),
            ContextColor = color,
            SubRanks = [.. steps.Reverse().Select(step => new SubRank
            {
                SubRankName = LeagueStanding.NameOf(step.Number),
                BaseValue = LeagueStanding.FindStart(step.Number),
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
