using System.Globalization;
using Newtonsoft.Json;
using Varnolo.Config;

namespace Varnolo.LiveOps.Tournaments;

/// <summary>A generated opponent. Its number of stars at any time is calculated from its curve.</summary>
public sealed record ActiveBot(
    [property: JsonProperty("startingScore")] int StartingScore, [property: JsonProperty("curveId")] string CurveId,
    [property: JsonProperty("targetScore")] int TargetScore,
    [property: JsonProperty("botName")] string BotName);

/// <summary>A row of the leaderboard.</summary>
/// <param name="Position">1 for the first.</param>
public sealed record StarTournamentPositionModel(int Position, int StarCount, string PlayerName, bool IsPlayer);

/// <summary>Generates the opponents of a tournament, and calculates the standings at any time.</summary>
internal static class StarTournamentBots
{
    /// <summary>The exclusive upper limit of the random bonus on an opponent's starting stars.</summary>
    private const int MaxStartingBonus = 5;

    /// <summary>The position of a row until all rows have been sorted.</summary>
    private const int Unranked = 0;

    /// <param name="playerAverage">The average number of stars that the player collected in earlier tournaments.</param>
    public static ActiveStarTournament GenerateBots(
        ActiveStarTournament tournament, IBotNamesProvider names, IBotCurveProvider curves, float playerAverage, DateTime now)
    {
        var config = tournament.Config;
        var normalizedTime = tournament.GetNormalizedTime(now);
        var bots = new List<ActiveBot>();
        var botCount = config.Bots.Sum(static group => Math.Max(0, group.NumberOfBots));
        var unusedNames = new Queue<string>(names.GetUniqueRandomNames(botCount));
        foreach (var group in config.Bots)
        {
            for (var i = 0; i < group.NumberOfBots; i++)
            {
                var score = config.StarsToEnter + Random.Range(0, MaxStartingBonus);
                var curveId = curves.Curves.Count == 0 ? "" : curves.Curves[Random.Range(0, curves.Curves.Count)].Id;
                var targetScore = (int)MathF.Round(score + group.Coefficient * Math.Max(config.DefaultScore, playerAverage));
                if (!unusedNames.TryDequeue(out var name)) name = string.Create(CultureInfo.InvariantCulture, $"Player {bots.Count + 1}");
                var bot = new ActiveBot(score, curveId, targetScore, name);
                // Players can join late. The bot must have this score now, so what it has already gained on its curve is deducted from its start.
                bots.Add(bot with { StartingScore = score - GetGain(bot, curves, normalizedTime) });
            }
        }
        return tournament with { ActiveBots = [.. bots] };
    }

    /// <summary>Returns a bot's row at this time, still without its position.</summary>
    public static StarTournamentPositionModel GetBotPositionModel(ActiveBot bot, IBotCurveProvider curves, double normalizedTime)
    {
        var stars = bot.StartingScore + GetGain(bot, curves, normalizedTime);
        // The number can be negative if the clock was set back.
        return new(Unranked, StarCount: Math.Max(0, stars), bot.BotName, IsPlayer: false);
    }

    /// <summary>Returns all participants, best first. The player ranks below bots with the same number of stars.</summary>
    public static StarTournamentPositionModel[] CalculatePositionsAtCheckTime(
        ActiveStarTournament tournament, IBotCurveProvider curves, string playerName, DateTime checkTime)
    {
        var normalizedTime = tournament.GetNormalizedTime(checkTime);
        return
        [
            .. tournament.ActiveBots.Select(bot => GetBotPositionModel(bot, curves, normalizedTime))
                .Append(new(Unranked, tournament.PlayerStarCount, playerName, IsPlayer: true))
                .OrderByDescending(static row => row.StarCount)
                .Select(static (row, index) => row with { Position = index + 1 }),
        ];
    }

    /// <summary>
    /// Returns how many stars a bot has gained. Each point that it has passed on its curve adds the same fraction of its target. A
    /// curve that no longer exists adds nothing.
    /// </summary>
    private static int GetGain(ActiveBot bot, IBotCurveProvider curves, double normalizedTime)
    {
        var curve = curves.Curves.FirstOrDefault(curve => curve.Id == bot.CurveId);
        if (curve is not { Duration: > 0, Points.Length: > 0 }) return 0;
        var reachedPoints = curve.Points.Count(point => normalizedTime >= point / curve.Duration);
        return (int)MathF.Round((float)bot.TargetScore / curve.Points.Length * reachedPoints);
    }
}
