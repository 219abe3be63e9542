using Varnolo.Config;
using Varnolo.Debug.Overlay;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Players.Profiles;

namespace Varnolo.Debug.Cheats;

/// <summary>Takes the player to a level, with all that he would have on the way there.</summary>
internal static class LevelJump
{
    private const int PerkLevel = 10, BossEvery = 10;

    private static readonly (int Level, string Boost)[] Boosts =
    [
        (PerkLevel, "perk_take_ball"),
        (11, "boost_incinerate"),
        (21, "boost_swap"),
        (31, "boost_back_one"),
    ];

    private static readonly OnboardRegister[] Lessons = [new("Main", 0), new("Main", 1), new("Main", 3), new("victory", 1), new("Main", 6)];

    public static void To(int level) => To(GameServices.Find<ISagaService>()!.MainSaga.NodeManager.CurrentChallengerLevel, level);

    /// <param name="from">The level that was next when the tester looked.</param>
    public static void To(int from, int level)
    {
        // Nobody goes back: the way behind the player stays as he has left it.
        level = Math.Max(from, level);
        var nodes = GameServices.Find<ISagaService>()!.MainSaga.NodeManager;
        var state = GameServices.Find<PlayerState>()!;
        var profile = GameServices.Find<CharacterManager>()!.Player;
        foreach (var (first, boost) in Boosts)
            if (level >= first) profile.FullyUnlockPowerup(boost);
        if (level >= PerkLevel) profile.UnlockPerks();

        profile.LearnedGameRules = 5;
        profile.CompletedOnboards = 6;
        profile.OnboardRegisters.Clear();
        // Whoever comes to the map for the first time, or has yet to, is shown around as players are.
        if (level > GameServices.Find<IFeaturesConfigProvider>()!.GetFeatureNumber("sagaMapUnlock")) profile.OnboardRegisters.AddRange(Lessons);

        var games = GameServices.Find<GameEvent>()!;
        for (var passed = from; passed < level; passed++)
        {
            games.UpdateChallengerRank(passed, Rank.One);
            nodes.CharacterNodeProgressSet!.UnlockChallenger(nodes.SagaProgressionFacade.UnlockNextLevel());
            if ((passed + 1) % BossEvery == 0) nodes.OpenBossChest(passed);
        }
        // The chest behind the very level where the player now stands is still to be opened.
        state.NextBossChest = Math.Max(1, (level + BossEvery - 1) / BossEvery) * BossEvery;
        state.SaveNow();
    }
}
