namespace Varnolo.Match.Session.Flow;

/// <summary>How a level was played.</summary>
/// <param name="Points">What the player did in the match, as it counts for stars.</param>
/// <param name="Stars">0 for a lost match, else at least 1.</param>
/// <param name="StarsBefore">The most that the player had on this level.</param>
/// <param name="ChestStars">Those that go into the star chest.</param>
/// <param name="IsNextLevelUnlocked">False also when an old level was played again.</param>
/// <param name="HasCostLife">False also for a level that was begun under endless lives, though they may be over.</param>
public sealed record LevelOutcome(
    string? MatchId, int Level, bool IsWon, int Points, int Stars, int StarsBefore, int ChestStars, bool IsNextLevelUnlocked, bool HasCostLife = false);
