using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Match.Duels;
using Varnolo.Match.Session.Games;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Online;

/// <summary>The steps of the leagues, and how many trophies are at stake in a duel between players on different steps.</summary>
public sealed class LeaguesConfigData
{
    [JsonProperty("leagueDifferenceTrophiesWonOrLost")] public List<TrophiesWonOrLost> Differences { get; init; } = [];
    [JsonProperty("leagues")] public List<LeagueData> Leagues { get; init; } = [];
}

/// <summary>
/// The table of leagues, which players climb step by step. In the names of this class, "league" means one of these steps. All calculations are in
/// <see cref="LeagueTable"/>, which the cloud uses too. The methods here only give the game access to them.
/// </summary>
public sealed class LeaguesConfig : RemoteConfig<LeaguesConfig, LeaguesConfigData>, ILeagues
{
    private LeaguesConfig() { }

    private LeagueTable? _table;

    public static LeagueTable Table => Instance._table ?? throw new InvalidOperationException("[LeaguesConfig] The leagues have not been loaded yet");

    /// <summary>The steps of all leagues, by number.</summary>
    public static IReadOnlyDictionary<int, LeagueData> Leagues => Steps.ToDictionary(static step => step.Number);

    private static IEnumerable<LeagueData> Steps => Table.Steps.OfType<LeagueData>();

    protected override string DataPath => "Data/Leagues";
    protected override string RemoteConfigPath => "leagues";

    /// <summary>Returns the step with this number.</summary>
    public static LeagueData GetLeagueData(int number) => Steps.First(step => step.Number == number);

    /// <summary>Returns the number of the step that these trophies belong to.</summary>
    public static int GetLeagueFromTrophies(int trophyCount) => Table.Find(trophyCount).Number;

    /// <inheritdoc cref="ILeagues.GetTrophyEarnedResult"/>
    public static int GetTrophyEarnedResult(bool isWin, int playerTrophies, int opponentTrophies) => Table.GetChange(isWin, playerTrophies, opponentTrophies);

    /// <inheritdoc cref="ILeagues.GetCoinRewardForLeague"/>
    public static int GetCoinRewardForLeague(int playerTrophies) => Table.Find(playerTrophies).CoinsReward;

    protected override void OnLoadedData() => _table = new(Data.Leagues, Data.Differences);

    // Static members can't implement an interface.
    int ILeagues.GetTrophyEarnedResult(bool isWon, int trophies, int opponentTrophies) => GetTrophyEarnedResult(isWon, trophies, opponentTrophies);

    int ILeagues.GetCoinRewardForLeague(int trophies) => GetCoinRewardForLeague(trophies);
}
