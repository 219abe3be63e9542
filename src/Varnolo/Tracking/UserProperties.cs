using System.Globalization;

namespace Varnolo.Tracking;

/// <summary>The properties that describe the player in reports.</summary>
internal static class UserProperties
{
    private static readonly int[] SessionMilestones = [10, 7, 5, 3, 2];
    private static readonly int[] LevelMilestones = [200, 100, 50, 40, 30, 20, 10];

    public static IEnumerable<(string Name, string Value)> Describe(IPlayerFacts player) =>
    [
        ("purchase", Text(player.CompletedPurchases)),
        ("level", Text(player.NextLevel)),
        ("seniority", Text(player.DaysSinceFirstJoining)),
        ("gems_balance", Text(player.Gems)),
        ("coins_balance", Text(player.Coins)),
        ("lives_balance", Text(player.Lives)),
        ("sessions", Text(player.Sessions)),
        ("booster_balance", Text(player.Boosts.Sum(static boost => boost.Value))),
    ];

    /// <summary>Returns the highest milestone that the number of sessions has reached. The first session is always one.</summary>
    public static string SessionReached(int sessions)
    {
        var highestMilestone = SessionMilestones.FirstOrDefault(milestone => sessions >= milestone, defaultValue: 1);
        return $"reached_session_{highestMilestone}";
    }

    /// <summary>Returns the highest milestone level that the player has won, or null if there is none yet.</summary>
    public static string? SagaLevelReached(int nextLevel)
    {
        var highestMilestone = LevelMilestones.FirstOrDefault(milestone => nextLevel > milestone);
        return highestMilestone == 0 ? null : $"completed_level_{highestMilestone}";
    }

    private static string Text(int number) => number.ToString(CultureInfo.InvariantCulture);
}
