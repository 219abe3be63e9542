using Varnolo.Config;
using Varnolo.Debug.Overlay;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Players.Profiles;

namespace Varnolo.Debug.Cheats;

/// <summary>Takes the player to a level, with everything that they would have unlocked on the way.</summary>
internal static class LevelJump
{
    private const int PerkLevel = 10, BossInterval = 10;

    // The profile stores the highest lesson that the player has completed. These are high enough to include them all.
    private const int AboveLastRuleLesson = 5, AboveLastIntroduction = 6;

    private static readonly (int Level, string Boost)[] Boosts =
    [
        (PerkLevel, "perk_take_ball"),
        (11, "boost_incinerate"),
        (21, "boost_swap"),
        (31, "boost_back_one"),
    ];

    /// <summary>The menu tutorials that a player completes on the way, each with its group and its number in that group.</summary>
    private static readonly OnboardRegister[] MenuTutorials = [new("Main", 0), new("Main", 1), new("Main", 3), new("victory", 1), new("Main", 6)];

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

        profile.LearnedGameRules = AboveLastRuleLesson;
        profile.CompletedOnboards = AboveLastIntroduction;
        profile.OnboardRegisters.Clear();
        // Up to the level that unlocks the map, players still need the map's tutorial.
        var mapLevel = GameServices.Find<IFeaturesConfigProvider>()!.GetFeatureNumber("sagaMapUnlock");
        if (level > mapLevel) profile.OnboardRegisters.AddRange(MenuTutorials);

        for (var passedLevel = firstLevel; passedLevel < level; passedLevel++) WinLevel(passedLevel, nodes);

        // The next boss level, which can be the new level itself: its chest hasn't been opened yet.
        var nextBoss = Math.Max(1, (level + BossInterval - 1) / BossInterval);
        state.NextBossChest = nextBoss * BossInterval;
        state.SaveNow();
    }

    /// <summary>Gives the level one star, unlocks the next one with its opponent, and opens the chest if it's a boss level.</summary>
    private static void WinLevel(int level, CharacterNodeManager nodes)
    {
        nodes.SagaProgressionFacade.SetLevelResult(level, stars: 1);
        var nextLevel = nodes.SagaProgressionFacade.UnlockNextLevel();
        nodes.CharacterNodeProgressSet!.UnlockLevel(nextLevel);
        var isBossLevel = level % BossInterval == 0;
        if (isBossLevel) nodes.OpenBossChest(level);
    }
}
