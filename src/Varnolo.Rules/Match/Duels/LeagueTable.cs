using Newtonsoft.Json;

namespace Varnolo.Match.Duels;

/// <summary>One step of the leagues, as far as trophies and coins depend on it.</summary>
public record LeagueStep
{
    [JsonProperty("league")] public int League { get; init; }

    /// <summary>The most trophies that still belong to it.</summary>
    [JsonProperty("maxTrophies")] public int MaxTrophies { get; init; }
    [JsonProperty("coinsReward")] public int CoinsReward { get; init; }
    [JsonProperty("winTrophyModifier")] public int WinTrophyModifier { get; init; }
    [JsonProperty("lossTrophyModifier")] public int LossTrophyModifier { get; init; }
}

/// <param name="LeagueTrophiesDifference">The player's step less that of the opponent.</param>
/// <param name="TrophiesOnLoss">Below 0, since it is added too.</param>
public sealed record TrophiesWonOrLost(
    [property: JsonProperty("leagueTrophiesDifference")] int LeagueTrophiesDifference,
    [property: JsonProperty("trophiesOnWin")] int TrophiesOnWin,
    [property: JsonProperty("trophiesOnLoss")] int TrophiesOnLoss);

/// <summary>What trophies lead to, and what a duel is worth. The cloud books by it, and the game shows the same.</summary>
public sealed class LeagueTable
{
    /// <summary>A league has a name and a chest; these are its steps.</summary>
    public const int StepsPerLeague = 3;

    private sealed record Rows(
        [property: JsonProperty("leagueDifferenceTrophiesWonOrLost")] List<TrophiesWonOrLost> Differences,
        [property: JsonProperty("leagues")] List<LeagueStep> Leagues);

    private readonly LeagueStep[] _steps;
    private readonly TrophiesWonOrLost[] _differences;

    /// <exception cref="ArgumentException">A step or a difference is missing or stands there twice.</exception>
    public LeagueTable(IEnumerable<LeagueStep> steps, IEnumerable<TrophiesWonOrLost> differences)
    {
        _steps = [.. steps.OrderBy(static step => step.League)];
        _differences = [.. differences.OrderBy(static row => row.LeagueTrophiesDifference)];
        if (!HasNoGaps(_steps, static step => step.League) || !HasNoGaps(_differences, static row => row.LeagueTrophiesDifference))
            throw new ArgumentException("The leagues or their differences have gaps");
    }

    public static LeagueTable Read(string json) =>
        JsonConvert.DeserializeObject<Rows>(json) is { Leagues: { } leagues, Differences: { } differences }
            ? new(leagues, differences)
            : throw new ArgumentException("There are no leagues");

    /// <summary>From the lowest to the highest.</summary>
    public IReadOnlyList<LeagueStep> Steps => _steps;

    /// <summary>The last step takes any number.</summary>
    public LeagueStep Find(int trophies) => Array.Find(_steps, step => trophies <= step.MaxTrophies) ?? _steps[^1];

    /// <summary>What the player's trophies change by; below 0 after most losses.</summary>
    public int GetChange(bool isWin, int trophies, int opponentTrophies)
    {
        var step = Find(trophies);
        var difference = Math.Clamp(
            step.League - Find(opponentTrophies).League, _differences[0].LeagueTrophiesDifference, _differences[^1].LeagueTrophiesDifference);
        var row = _differences[difference - _differences[0].LeagueTrophiesDifference];
        return isWin ? row.TrophiesOnWin + step.WinTrophyModifier : row.TrophiesOnLoss + step.LossTrophyModifier;
    }

    private static bool HasNoGaps<T>(T[] rows, Func<T, int> number) =>
        rows.Length > 0 && !rows.Where((row, i) => number(row) != number(rows[0]) + i).Any();
}
