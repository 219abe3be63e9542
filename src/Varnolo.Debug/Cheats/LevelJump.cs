using Varnolo.Config;
using Varnolo.Debug.Overlay;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Players.Profiles;

namespace Varnolo.Debug.Cheats;

/// <summary>Takes the player to a level, with everything that they would have unlocked on the way.</summary>
internal static class LevelJump
{
    private const int PerkLevel = 10, BossInterval = 10;

    // These count as having completed all lessons about the rules, and all introductions.
    private const int AllGameRules = 5, AllOnboards = 6;

    private static readonly (int Level, string Boost)[] Boosts =
    [
        (PerkLevel, "perk_take_ball"),
        (11, "boost_incinerate"),
        (21, "boost_swap"),
        (31, "boost_back_one"),
    ];

    private static readonly OnboardRegister[] Lessons = [new("Main", 0), new("Main", 1), new("Main", 3), new("victory", 1), new("Main", 6)];

    public static void To(int level) => Pass(GameServices.Find<ISagaService>()!.MainSaga.NodeManager.CurrentChallengerLevel, level);

    /// <summary>Passes all levels from the first up to the given one, which isn't passed itself.</summary>
    public static void Pass(int firstLevel, int level)
    {
        // Players never go back. The levels that they have already completed stay as they are.
        level = Math.Max(firstLevel, level);
        var nodes = GameServices.Find<ISagaService>()!.MainSaga.NodeManager;
        var state = GameServices.Find<PlayerState>()!;
        var profile = GameServices.Find<CharacterManager>()!.Player;
        foreach (var (unlockLevel, boost) in Boosts)
            if (level >= unlockLevel) profile.FullyUnlockPowerup(boost);
        if (level >= PerkLevel) profile.UnlockPerks();

        profile.LearnedGameRules = AllGameRules;
        profile.CompletedOnboards = AllOnboards;
        profile.OnboardRegisters.Clear();
        // Don't mark the tutorials as completed until the player has passed the level that unlocks the map, so that they still see the map's tutorial.
        if (level > GameServices.Find<IFeaturesConfigProvider>()!.GetFeatureNumber("sagaMapUnlock")) profile.OnboardRegisters.AddRange(Lessons);

        var games = GameServices.Find<GameEvent>()!;
        for (var passed = firstLevel; passed < level; passed++)
        {
            games.UpdateChallengerRank(passed, Rank.One);
            var unlockedLevel = nodes.SagaProgressionFacade.UnlockNextLevel();
            nodes.CharacterNodeProgressSet!.UnlockChallenger(unlockedLevel);
            var isBossLevel = passed % BossInterval == 0;
            if (isBossLevel) nodes.OpenBossChest(passed);
        }
        // The next boss level, which can be the new level itself: its chest hasn't been opened yet.
        var nextBoss = Math.Max(1, (level + BossInterval - 1) / BossInterval);
        state.NextBossChest = nextBoss * BossInterval;
        state.SaveNow();
    }
}
