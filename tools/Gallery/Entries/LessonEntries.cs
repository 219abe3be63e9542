/*
 * Plays the lessons and hints for new players in the running game up to a chosen step. Begin gives
 * the player the progress, finished lessons and loadout that fit a level and starts it, and Play
 * then follows a short script of taps, waiting for the guiding hand before each one. Hints outside
 * a level use the hand of the onboarding display through AwaitHand, and the rules are opened by
 * HowToPlay. Starting the game and reaching the map or a level is left to GameEntries.
 */
using Stagix;
using Varnolo.Boards;
using Varnolo.Config;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Flow;
using Varnolo.Players;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Save.Providers;
using Varnolo.Tutorial;
using Varnolo.Ui.Match.Boosts;
using Varnolo.Ui.Widgets;
using static Gallery.RunningGame;

namespace Gallery;

/// <summary>The lessons and hints for new players, step by step.</summary>
static class LessonEntries
{
    /// <summary>
    /// In a script a digit taps a pit and a letter a boost, and the last number is the time that
    /// passes after the final tap. "54" with 4.5 taps pit 5, waits for the hand, taps pit 4 and
    /// then lets 4.5 seconds go by, enough for the sow to finish.
    /// </summary>
    public static readonly Entry[] All =
    [
        Lesson("lesson-1", "the very first tap", 1),
        Lesson("lesson-1-wrong", "the player has tapped another pit", 1, "3", .15f),
        Lesson("lesson-1-sown", "the hand is gone and the stones are falling", 1, "2", .9f),
        Lesson("lesson-1-free", "the first free move", 1, "2", 9),
        Lesson("lesson-2", "a sow that ends in the store", 2),
        Lesson("lesson-2-again", "the player gets another move", 2, "5", 2.5f),
        Lesson("lesson-2-free", "the next possible extra moves are marked", 2, "54", 4.5f),
        Lesson("lesson-3", "a sow that ends in an empty pit and captures", 3),
        Lesson("lesson-3-free", "the player has captured five stones", 3, "0", 6),
        Lesson("lesson-take-one", "how to use the perk", 8),
        Lesson("lesson-take-one-pit", "the pit to choose for the perk", 8, "T", .8f),
        Lesson("lesson-burn", "when to use the burn boost", 12),
        Lesson("lesson-burn-pit", "the pit to choose for it", 12, "B", .8f),
        Lesson("lesson-swap", "the pit to choose for the swap boost", 22, "S", .8f),
        Lesson("lesson-back-one", "the pit to choose for the back one boost", 32, "P", .8f),
        new("hand-play", "the map opens for the first time", GameEntries.BuildGame, .9f)
        {
            Play = static host => { GameEntries.GoToMap(host, 7); AwaitHand(host); },
        },
        new("hand-socket", "the hand points out that a boost has run out", GameEntries.BuildGame, .9f) { Play = PointAtSocket },
        new("hand-style", "the hand points at the first new stones", GameEntries.BuildGame, .9f) { Play = static host => PointAtSkin(host, 0) },
        new("hand-style-tab", "the hand points at the tab of the new stones", GameEntries.BuildGame, .9f) { Play = static host => PointAtSkin(host, 1) },
        new("hand-style-tile", "the hand points at the new stones themselves", GameEntries.BuildGame, .9f) { Play = static host => PointAtSkin(host, 2) },
        new("slide", "the only slides that are shown before a level", GameEntries.BuildGame, 1.6f) { Play = static host => Begin(host, 4, 1.4f) },
        new("goal", "the announcement of what is new in a level", GameEntries.BuildGame, 0) { Play = static host => Begin(host, 5, 1.2f) },
        new("goal-rule", "the rule of a new chapter", GameEntries.BuildGame, 0) { Play = static host => Begin(host, 41, 1.2f) },
        new("how-to-play", "the rules of the game, with all cards", GameEntries.BuildGame, 2.2f) { Play = static host => HowToPlay(host, 0) },
        new("how-to-play-popup", "the same if the lessons are switched off", GameEntries.BuildGame, 2.2f)
        {
            Play = static host => HowToPlay(host, 2, hasLessons: false),
        },
        new("how-to-play-later", "the card of a rule that comes in a later level", GameEntries.BuildGame, 1) { Play = static host => HowToPlay(host, 7) },
    ];

    /// <summary>
    /// Holds the letters that a script may contain. Another letter makes the lookup in Play throw,
    /// so a new boost lesson needs its letter here first.
    /// </summary>
    private static readonly Dictionary<char, string> Boosts = new()
    {
        ['T'] = BoostType.TakeOne, ['B'] = BoostType.Incinerate, ['S'] = BoostType.Swap, ['P'] = BoostType.BackOne,
    };

    /// <param name="taps">Pits as digits and boosts as letters. Each tap waits until the hand points at something.</param>
    private static Entry Lesson(string name, string about, int level, string taps = "", float seconds = 0) => new(name, about, GameEntries.BuildGame)
    {
        Play = host => Play(host, level, taps, seconds),
    };

    /// <summary>
    /// With an empty script it stops at the first moment when the hand points at something, and the
    /// given seconds aren't used.
    /// </summary>
    private static void Play(HeadlessHost host, int level, string taps, float seconds)
    {
        Begin(host, level, 0);
        // The hand may still be inactive when the level has just begun, so inactive nodes are
        // searched too.
        var hand = host.Stage.Scenes.FindFirst<InGameTutorialController>()!.Node.GetBelow<GuidingHand>(onlyActive: false)!;
        if (taps == "")
        {
            host.RunUntil(() => hand.Target != null);
            host.Run(.9f);
            return;
        }
        foreach (var tap in taps)
        {
            host.RunUntil(() => hand.Target != null);
            host.Run(.5f);
            // Subtracting '0' turns the digit into its number, '5' into 5. One character stands
            // for one pit, so a script can reach pits 0 to 9 only.
            host.Tap(char.IsDigit(tap) ? FindPit(host, tap - '0') : FindBoost(host, Boosts[tap]));
        }
        host.Run(seconds);
    }

    private static Stagenode FindPit(HeadlessHost host, int pit) => host.Stage.Scenes.FindFirst<BoardSkin>()!.GetSlotAgent(pit).Node;

    private static Stagenode FindBoost(HeadlessHost host, string boost) =>
        host.Stage.Scenes.FindFirst<PlayerBoostView>()!.Node.AllBelow<BoostTouchable>().First(button => button.Kind.Id == boost).Node;

    /// <summary>Starts a level for a player who has just reached it and has completed all earlier lessons.</summary>
    private static void Begin(HeadlessHost host, int level, float seconds)
    {
        // Starts without the usual boosts, because the loadout has to match the level exactly; it
        // is put together below.
        GameEntries.Start(host, hasBoosts: false);
        Get<SaveGameManager>().MainSagaProgression.NextLevel = level;
        PlayerProfile? player = null;
        host.Run(async () => player = await Get<PlayerProfileLoader>().Initialize());
        var progress = Get<IProgressDataProvider>();
        var assets = Get<IResourceLoadTask<AssetRepository>>().Resource!;
        // The order matters: the first few are marked as completed, and the lesson of the level
        // has to be the next one in the list.
        string[] lessons = ["Sow", "ExtraTurn", "Capture", "EmptySide", "TakeOnePerk", "Incinerate", "Swap", "BackOne"];
        // Level 3 gives 2, which leaves "Capture" as the next lesson; level 12 gives 5 and leaves
        // "Incinerate"; level 22 gives 6 and leaves "Swap". From level 31 on, seven are done and
        // only "BackOne" is left.
        var completedLessons = level switch
        {
            < 5 => level - 1,
            < 11 => 4,
            < 21 => 5,
            < 31 => 6,
            _ => 7,
        };
        foreach (var key in lessons.Take(completedLessons)) progress.PlayerCompletedABoardRuleTutorial(key);
        // Keeps the order of BoostKind.All, on which the indexes below rely: the perk is at 0,
        // swap at 1 and burn at 3. Changing that order would equip the wrong boosts here without
        // an error.
        var boosts = BoostKind.All.Select(kind => assets.GetComponent<Powerup>(kind.PowerupId)!).ToArray();
        var (perk, swap, burn) = (boosts[0], boosts[1], boosts[3]);
        if (level >= 8) player!.Loadout.EquipPerk(perk);
        // The steps at 11, 21 and 31 match those of the completed lessons, so the boost that a
        // lesson explains is in the loadout. The last case takes everything after the perk.
        switch (level)
        {
            case < 11: break;
            case < 21: player!.Loadout.SetBoosts([burn]); break;
            case < 31: player!.Loadout.SetBoosts([burn, swap]); break;
            default: player!.Loadout.SetBoosts(boosts[1..]); break;
        }
        // The loadout is complete before the level begins. This overload leaves the opening cards
        // on the screen, which the slide and goal entries show.
        GameEntries.StartLevel(host, level, seconds);
    }

    /// <summary>
    /// Waits for the hand of the onboarding display, a different one from the hand inside a level,
    /// and returns the node it points at so that the caller can tap it.
    /// </summary>
    private static Stagenode AwaitHand(HeadlessHost host)
    {
        var hand = host.Stage.Scenes.FindFirst<OnboardingDisplay>()!.Node.GetBelow<GuidingHand>(onlyActive: false)!;
        host.RunUntil(() => hand.Target != null);
        return hand.Target!;
    }

    private static void PointAtSocket(HeadlessHost host)
    {
        GameEntries.Start(host);
        var player = Get<CharacterManager>().Player;
        // The player is marked as knowing the swap boost but receives none, since Start hands out
        // only burn boosts and a perk. That is the state in which the hand points at the socket,
        // and it has to exist before the popup opens.
        var swap = BoostKind.All.First(static kind => kind.Id == BoostType.Swap);
        player.AddTutoredPowerUp(Get<IResourceLoadTask<AssetRepository>>().Resource!.GetComponent<Powerup>(swap.PowerupId)!);
        GameEntries.OpenPreMatch(host, 22);
        AwaitHand(host);
    }

    /// <param name="taps">How many times the player taps where the guiding hand points.</param>
    private static void PointAtSkin(HeadlessHost host, int taps)
    {
        GameEntries.GoToMap(host, 11);
        host.Run(2);
        Get<GameEvent>().OpenMapOrStartNextLevel();
        var target = AwaitHand(host);
        // Fetches the target again after each tap, because the hand moves on to another node. With
        // 2 it taps twice and stops while the hand points at the third place; with 0 it only waits
        // for the first.
        for (; taps > 0; taps--)
        {
            host.Tap(target);
            target = AwaitHand(host);
        }
    }

    private static void HowToPlay(HeadlessHost host, int card, bool hasLessons = true)
    {
        GameEntries.GoToMap(host, 12);
        host.Run(1);
        // Taking the scene's parts away from the tutorial service before the rules are opened
        // brings about the case without lessons.
        if (!hasLessons) Get<TutorialService>().ClearSceneDependencies();
        Get<TutorialService>().ShowHowToPlay();
        host.Run(.3f);
        // The deck exists only once the rules have opened, hence the short run before it is
        // searched.
        host.Stage.Scenes.FindFirst<SlideDeck>()!.Move(card);
    }
}
