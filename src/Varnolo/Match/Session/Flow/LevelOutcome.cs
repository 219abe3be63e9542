namespace Varnolo.Match.Session.Flow;

/// <summary>The outcome of a level.</summary>
/// <param name="Points">The points that count towards stars.</param>
/// <param name="Stars">0 for a lost match, otherwise 1 to 5. Results that are even better than three stars count as 4 and 5.</param>
/// <param name="StarsBefore">The player's previous best on this level.</param>
/// <param name="ChestStars">The new stars, which count towards the star chest and in the star race. 0 before the star chest is unlocked.</param>
/// <param name="IsNextLevelUnlocked">Also false when an old level was played again.</param>
/// <param name="HasCostLife">Also false for a level that was started with infinite lives, even if they have expired since.</param>
public sealed record LevelOutcome(
    string? MatchId, int Level, bool IsWon, int Points, int Stars, int StarsBefore, int ChestStars, bool IsNextLevelUnlocked, bool HasCostLife = false);

/// <summary>What the player has earned in a match.</summary>
internal readonly record struct LevelScore(int Points, int Stars)
{
    /// <summary>The score of every lost match.</summary>
    public static readonly LevelScore None = default;
}
