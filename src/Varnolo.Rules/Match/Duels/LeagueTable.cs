using Newtonsoft.Json;

namespace Varnolo.Match.Duels;

/// <summary>One step of the leagues, with the values that determine trophies and coins.</summary>
public record LeagueStep
{
    /// <summary>The number of the step, counted across all leagues from the lowest.</summary>
    [JsonProperty("league")] public int Number { get; init; }

    /// <summary>The highest number of trophies within this step.</summary>
    [JsonProperty("maxTrophies")] public int MaxTrophies { get; init; }
    [JsonProperty("coinsReward")] public int CoinsReward { get; init; }
    [JsonProperty("winTrophyModifier")] public int WinTrophyModifier { get; init; }
    [JsonProperty("lossTrophyModifier")] public int LossTrophyModifier { get; init; }
}

/// <param name="LeagueTrophiesDifference">The player's step minus the opponent's.</param>
/// <param name="TrophiesOnLoss">Negative, because it's added to the player's trophies.</param>
public sealed record TrophiesWonOrLost(
    [property: JsonProperty("leagueTrophiesDifference")] int LeagueTrophiesDifference,
    [property: JsonProperty("trophiesOnWin")] int TrophiesOnWin,
    [property: JsonProperty("trophiesOnLoss")] int TrophiesOnLoss);

/// <summary>Determines a player's league and how many trophies a duel is worth. Used by both the cloud and the game.</summary>
public sealed class LeagueTable
{
    /// <summary>The number of steps in each league. They share the league's name and chest.</summary>
    public const int StepsPerLeague = 3;

    private sealed record Rows(
        [property: JsonProperty("leagueDifferenceTrophiesWonOrLost")] List<TrophiesWonOrLost> Differences,
        [property: JsonProperty("leagues")] List<LeagueStep> Leagues);

    private readonly LeagueStep[] _steps;
    private readonly TrophiesWonOrLost[] _differences;

    /// <exception cref="ArgumentException">A league step or trophy difference is missing or duplicated.</exception>
    public LeagueTable(IEnumerable<LeagueStep> steps, IEnumerable<TrophiesWonOrLost> differences)
    {
        _steps = [.. steps.OrderBy(static step => step.Number)];
        _differences = [.. differences.OrderBy(static row => row.LeagueTrophiesDifference)];
        if (!AreConsecutive(_steps, static step => step.Number) || !AreConsecutive(_differences, static row => row.LeagueTrophiesDifference))
            throw new ArgumentException("The league steps or trophy differences have gaps or duplicates");
    }

    public static LeagueTable Read(string json) =>
        JsonConvert.DeserializeObject<Rows>(json) is { Leagues: { } leagues, Differences: { } differences }
            ? new(leagues, differences)
            : throw new ArgumentException("The league table has no leagues or no trophy differences");

    /// <summary>All steps, from the lowest to the highest.</summary>
    public IReadOnlyList<LeagueStep> Steps => _steps;

    /// <summary>Returns the step for a number of trophies. The last step has no upper limit.</summary>
    public LeagueStep Find(int trophies) => Array.Find(_steps, step => trophies <= step.MaxTrophies) ?? _steps[^1];

    /// <summary>The change in the player's trophies. Negative after most losses.</summary>
    public int GetChange(bool isWin, int trophies, int opponentTrophies)
    {
        var step = Find(trophies);
        var row = FindDifference(step.Number - Find(opponentTrophies).Number);
        return isWin ? row.TrophiesOnWin + step.WinTrophyModifier : row.TrophiesOnLoss + step.LossTrophyModifier;
    }

    /// <summary>Returns the row for a difference between two players' steps. The first and the last row also apply to larger differences.</summary>
    private TrophiesWonOrLost FindDifference(int difference)
    {
        var smallest = _differences[0].LeagueTrophiesDifference;
        var index = Math.Clamp(difference - smallest, 0, _differences.Length - 1);
        return _differences[index];
    }

    private static bool AreConsecutive<T>(T[] rows, Func<T, int> getNumber)
    {
        if (rows.Length == 0) return false;
        var firstNumber = getNumber(rows[0]);
        return rows.Index().All(row => getNumber(row.Item) == firstNumber + row.Index);
    }
}
