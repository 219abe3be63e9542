namespace Varnolo.Match.Session.Flow;

/// <summary>The outcome of a level.</summary>
/// <param name="Points">The points that count towards stars.</param>
/// <param name="Stars">0 for a lost match, otherwise at least 1.</param>
/// <param name="StarsBefore">The player's previous best on this level.</param>
/// <param name="ChestStars">The stars that go into the star chest.</param>
/// <param name="IsNextLevelUnlocked">Also false when an old level was played again.</param>
/// <param name="HasCostLife">Also false for a level that was started with infinite lives, even if they have expired since.</param>
public sealed record LevelOutcome(
    string? MatchId, int Level, bool IsWon, int Points, int Stars, int StarsBefore, int ChestStars, bool IsNextLevelUnlocked, bool HasCostLife = false);
