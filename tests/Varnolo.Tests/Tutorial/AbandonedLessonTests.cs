/*
 * Runs the game on a headless host, with its saves in a temporary folder, and checks what a player
 * loses or keeps when a match is left, lost or cut off by closing the program. Tests start the
 * game with Launch; UnlockLevel, Begin and FollowLessonTo then bring the player to a level, into
 * its match and through the lesson's highlights. The static properties look into the running game,
 * so they still work after a second Launch, which reads the saves of the first. Changed
 * configuration outlives the game, so a finally block or Dispose puts it back.
 */
using Newtonsoft.Json;
using Stagix;
using Varnolo.App;
using Varnolo.Boards;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.LiveOps.Streaks;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Save;
using Varnolo.Save.Providers;
using Varnolo.Tests.App;
using Varnolo.Tutorial;
using Varnolo.Ui.Match;
using Varnolo.Ui.Match.KeepPlaying;
using static Gallery.RunningGame;

namespace Varnolo.Tests.Tutorial;

/// <summary>Tests every way of leaving a lesson. The player pays as much as for leaving a level, and has to repeat the lesson.</summary>
public sealed class AbandonedLessonTests : IDisposable
{
    private static readonly string[] Keys = ["Sow", "ExtraTurn", "Capture", "EmptySide", "TakeOnePerk", "Incinerate", "Swap", "BackOne"];

    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    private HeadlessHost _host = null!;

    private static GameEvent Flow => Get<GameEvent>();
    private static MatchData Match => Get<IBoardGameService>().VarnoloCoreService!.LastGameMatchData!;
    private static TutorialStepManager? Steps => TutorialStepManager.For(Match.MatchParameters);
    private static BoardStateData Board => Match.TryGetLastBoardState(out var board) ? board : throw new InvalidOperationException("No board");
    private static List<TutorialMatchConfig> Rows => TutorialConfigProvider.Instance.Data.TutorialMatches!;

    /// <summary>The next level and the number of each boost.</summary>
    private static string Belongings => $"{Get<PlayerState>().NextLevel} {string.Join(' ', BoostKind.All.Select(CountBoosts))}";

    /// <summary>
    /// The last value is the number of lives that leaving the level costs: none in levels 1 to 3,
    /// one in the later levels tested here.
    /// </summary>
    [Theory]
    [InlineData("Sow", 1, 0)]
    [InlineData("ExtraTurn", 2, 0)]
    [InlineData("Capture", 3, 0)]
    [InlineData("TakeOnePerk", 8, 1)]
    [InlineData("Incinerate", 12, 1)]
    [InlineData("Swap", 22, 1)]
    [InlineData("BackOne", 32, 1)]
    public void An_abandoned_lesson_is_repeated_when_its_level_is_played_again(string key, int level, int cost)
    {
        using var log = new ErrorLog();
        Launch();
        UnlockLevel(level);
        var belongings = Belongings;
        var lives = Get<Lives>();
        var count = Rows.Find(row => row.BoardRuleKey == key)!.MatchParameters!.TutorialSteps!.Count;
        Action[] waysToLeave =
        [
            static () => Emit(new AbortMatchSignal { PlayerId = Match.MatchParameters.PlayerId }),
            static () => Emit(new VictorySignal { IsWin = false }),
        ];
        // Leaves the match at each step of the lesson in both ways. A lesson of two steps thus
        // gives four matches, from which nothing may carry over to the next.
        for (var step = 0; step < count; step++)
            foreach (var leave in waysToLeave)
            {
                lives.SetToFull();
                var livesBefore = lives.Count;
                Begin(level);
                FollowLessonTo(step);
                LevelOutcome? outcome = null;
                Flow.OnLevelSettled += Settle;
                leave();
                // The condition also acts: at each check it declines the offer to keep playing, so
                // that an open offer can't hold up the outcome.
                _host.RunUntil(() =>
                {
                    // The opponent may have paid for a boost, and then lacks the stones to win. Leave again in that case.
                    if (Get<IBoardGameService>().IsMatchRunning && IsMyTurn) leave();
                    Get<IKeepPlayingService>().GiveUp();
                    return outcome != null;
                });
                Flow.OnLevelSettled -= Settle;
                var isCompleted = Get<IProgressDataProvider>().IsBoardRuleTutorialCompleted(key);
                Assert.Equal(belongings, Belongings);
                Assert.False(isCompleted);
                Assert.Equal(livesBefore - cost, lives.Count);

                void Settle(LevelOutcome settled) => outcome = settled;
            }

        // The program ends in the middle of the lesson.
        lives.SetToFull();
        // Stops at the last step, after the earlier steps have been played. The next game must
        // then show the same belongings, although a boost may have been spent by then.
        Begin(level);
        FollowLessonTo(count - 1);
        _host.Run(Get<IGameStateService>().SaveImmediate);
        _host.Dispose();
        Launch();
        Assert.Equal(belongings, Belongings);
        Begin(level);
        FollowLessonTo(0);
        Assert.Empty(log.Errors);
    }

    /// <summary>
    /// Null means that the level has no row at all. The other cases are rows with no steps, with a
    /// slot or boost that doesn't exist, with an unknown kind of highlight, with a negative step
    /// number, and with pits that are too few, negative or missing.
    /// </summary>
    [Theory]
    [InlineData(null)]
    [InlineData("{}")]
    [InlineData("""{"tutorialSteps": []}""")]
    [InlineData("""{"tutorialSteps": [{"highlight": {"type": "Slot", "data": {"slotIndex": 99}}}, {"highlight": {"type": "Slot"}}]}""")]
    [InlineData("""{"tutorialSteps": [{"highlight": {"type": "Boost", "data": {"boostId": "Unheard"}}}, {"highlight": {"type": "Slot", "data": {"slotIndex": 9}}}]}""")]
    [InlineData("""{"tutorialSteps": [{"highlight": {"type": "Nothing"}}]}""")]
    [InlineData("""{"tutorialSteps": [{"stepIndex": -1, "highlight": {"type": "Slot", "data": {"slotIndex": 2}}}]}""")]
    [InlineData("""{"roundParameters": [{"playerSlotStones": [1], "opponentSlotStones": [4, 4, 4, 4, 4, 4]}], "tutorialSteps": [{"highlight": {"type": "Slot", "data": {"slotIndex": 2}}}]}""")]
    [InlineData("""{"roundParameters": [{"playerSlotStones": [4, 4, 4, -4, 4, 4], "opponentSlotStones": null}], "tutorialSteps": [{}]}""")]
    public void A_level_with_an_invalid_lesson_can_still_be_played(string? lessonJson)
    {
        Launch();
        UnlockLevel(22);
        var rows = Rows;
        // Needs to be a copy, because Rows returns the same list that is cleared in the end.
        // AddRange would otherwise have nothing left to restore.
        var originalRows = Rows.ToArray();
        rows.RemoveAll(static row => row.BoardRuleKey == "Swap");
        if (lessonJson != null)
            rows.Add(new() { BoardRuleKey = "Swap", MatchParameters = JsonConvert.DeserializeObject<TutorialMatchParametersData>(lessonJson) });
        try
        {
            Begin(22);
            var board = Board.Slots.Select(static slot => slot.StoneCount).ToArray();
            // The board isn't the one from the invalid row, which has only a few stones. The opponent may have moved already.
            Assert.InRange(board[..6].Sum(), 5, 60);
            // Follows the highlight if the game shows one. Otherwise, the search runs backwards
            // from index 5 and finds the player's last pit that isn't empty: with 4 0 4 4 0 0
            // stones, that is pit 3. One exists, since the sum checked above is at least 5.
            var pit = Steps?.CurrentStep?.Highlight?.Data?.SlotIndex ?? Array.FindLastIndex(board, 5, static count => count > 0);
            Tap(pit);
            Assert.NotEqual(board[pit], Board.Slots[pit].StoneCount);
        }
        finally
        {
            rows.Clear();
            rows.AddRange(originalRows);
        }
    }

    [Fact]
    public void Players_with_an_older_save_get_no_lessons()
    {
        Launch();
        // Unlike UnlockLevel, this marks no lesson as completed. The game has to tell from the
        // progress and the power-ups that the player needs none.
        for (var wonLevel = 1; wonLevel < 120; wonLevel++) Flow.UpdatePlayerProgress(wonLevel, Rank.One);
        var player = Get<CharacterManager>().Player;
        foreach (var kind in BoostKind.All) player.FullyUnlockPowerup(kind.PowerupId);
        foreach (var level in (int[])[120, 4])
        {
            Begin(level);
            Assert.Null(Steps);
            Assert.Null(Get<TutorialService>().GetTutorialSessionState());
            Emit(new AbortMatchSignal { PlayerId = Match.MatchParameters.PlayerId });
            _host.RunUntil(() => !Get<IBoardGameService>().IsMatchRunning);
            _host.Run(1);
        }
    }

    [Fact]
    public void The_level_number_appears_only_after_the_introductory_cards()
    {
        Launch();
        UnlockLevel(3);
        Begin(3);
        Emit(new VictorySignal { IsWin = true });
        _host.RunUntil(() => !Get<IBoardGameService>().IsMatchRunning);
        _host.Run(2);
        // Begin would close the cards before the label could be checked, so the level is opened
        // step by step here.
        Flow.ChallengeCharacter(Get<ISagaService>().GetLevelCharacterProfile(4));
        _host.Run(1);
        var level = _host.Stage.Scenes.FindFirst<MatchLevelDisplay>()!.Node.Get<Label>()!;
        Assert.Equal("", level.Text);
        Get<TutorialService>().PlayPressed();
        _host.RunUntil(() => Get<IBoardGameService>().IsMatchRunning);
        _host.Step();
        Assert.Equal("LEVEL\n4", level.Text);
    }

    [Fact]
    public void The_goal_of_a_level_stays_until_the_player_taps_it()
    {
        Launch();
        UnlockLevel(5);
        Flow.StartNextLevel();
        // This tap was still meant for the previous screen.
        _host.Run(.5f);
        _host.Tap(0, 300);
        // Long enough to show two things: the early tap was ignored, and the goal doesn't go away
        // by itself.
        _host.Run(60);
        Assert.False(Get<IBoardGameService>().IsMatchRunning);
        _host.Tap(0, 300);
        _host.RunUntil(static () => Get<IBoardGameService>().IsMatchRunning);
    }

    /// <summary>
    /// Whichever board is shown and however the program ends, the outcome depends on the last value
    /// alone: whether the match had started.
    /// </summary>
    [Theory]
    [InlineData(false, false, false)]
    [InlineData(false, true, false)]
    [InlineData(false, true, true)]
    [InlineData(true, true, false)]
    [InlineData(true, true, true)]
    public void Closing_the_game_costs_a_life_only_if_the_level_has_begun(bool isOlderBoard, bool crashes, bool hasBegun)
    {
        Launch(isOlderBoard);
        UnlockLevel(61);
        // With one life, a paid price shows as 0 and an unpaid one as 1. The streak below ends
        // tomorrow, so that it is still active after the restart.
        Get<Lives>().SagaLives!.CurrentLives = 1;
        Get<IStreakFusionSaveDataProvider>().SetActiveStreakFusion(new() { StreakGoal = 5, CurrentStreak = 3, EndDateTime = GameClock.UtcNow.AddDays(1) });
        Flow.StartNextLevel();
        if (hasBegun)
            _host.RunUntil(static () =>
            {
                CloseCards();
                return Get<GameModeManager>().IsInGame;
            });
        Task save = null!;
        // Only starts the save. Waiting for it here would let game time pass, which the loop below
        // prevents.
        _host.Do(() => save = Get<IGameStateService>().SaveImmediate());
        // Stop the clock while waiting. Otherwise, the level would begin if the disk is slow.
        while (!save.IsCompleted) _host.Stage.Frame(seconds: 0);
        Assert.Equal(hasBegun, Get<GameModeManager>().IsInGame);
        if (crashes) TestFolder.Crash(_folder, _host.Dispose);
        else _host.Dispose();

        Launch(isOlderBoard);
        _host.Run(Get<IStreakFusionService>().Initialize);
        Assert.Equal(hasBegun ? 0 : 1, Get<Lives>().Count);
        Assert.Equal(hasBegun ? 0 : 3, Get<IStreakFusionService>().Active!.CurrentStreak);
        Assert.Equal(hasBegun, Get<Lives>().HasPaidForLeaving);
        Assert.Equal(hasBegun, Get<IStreakFusionService>().HasLostByLeaving);
    }

    [Fact]
    public void Levels_keep_their_lessons_and_rules_when_the_newer_level_tables_are_disabled()
    {
        Launch();
        // The flag belongs to the shared configuration, which Dispose doesn't reset, so the
        // finally block turns it on again.
        var tables = FeaturesConfig.Instance.Data.FeaturesFlags.Find(static flag => flag.Id == "levelParamRework")!;
        tables.Enabled = false;
        try
        {
            Flow.StartNextLevel();
            _host.Run(1);
            Assert.False(Get<IBoardGameService>().IsMatchRunning);
            Begin(1);
            // This test hasn't tapped a pit yet. With the tables disabled, the lesson already
            // counts as completed when the match starts.
            Assert.True(Get<IProgressDataProvider>().IsBoardRuleTutorialCompleted("Sow"));
            Emit(new VictorySignal { IsWin = true });
            _host.RunUntil(static () => !Get<IBoardGameService>().IsMatchRunning);

            // The chapter of this level has no captures.
            UnlockLevel(45);
            Begin(45);
            Assert.True(Has(MatchModifierType.ExtraMoveMode));
            Assert.False(Has(MatchModifierType.CaptureMode));
            Assert.NotNull(BoostModifier.Find(Match.MatchParameters));
        }
        finally
        {
            tables.Enabled = true;
        }

        static bool Has(string rule) => Match.MatchParameters.FindModifier(rule) != null;
    }

    private static int CountBoosts(BoostKind kind)
    {
        var player = Get<CharacterManager>().Player;
        var boost = player.MultiWareInventory.GetMultiWareContents<Powerup>().Find(boost => boost.ID == kind.PowerupId);
        return boost == null ? 0 : player.GetPowerupAmount(boost);
    }

    private static void Emit<T>(T signal) where T : Signal => Get<ISignalService>().Emit(signal);

    /// <summary>
    /// Returns after the tutorial service has its scene, so tests can use the game at once. Calling
    /// it again after disposing the host restarts the game with its saves.
    /// </summary>
    private void Launch(bool isOlderBoard = false)
    {
        _host = WholeGame.Launch(_folder, isOlderBoard);
        _host.Run(Get<TutorialService>().AwaitScene);
    }

    /// <summary>Completes all earlier levels and lessons, and equips the boosts that are available by then.</summary>
    private static void UnlockLevel(int level)
    {
        for (var wonLevel = 1; wonLevel < level; wonLevel++) Flow.UpdatePlayerProgress(wonLevel, Rank.One);
        var player = Get<CharacterManager>().Player;
        var assets = Get<IResourceLoadTask<AssetRepository>>().Resource!;
        // Takes the lessons in the order of Keys: three for level 4, four for levels 5 to 10, and
        // one more from levels 11, 21 and 31. For level 12 that makes five, which leaves
        // "Incinerate" as the next lesson.
        foreach (var key in Keys.Take(level switch { < 5 => level - 1, < 11 => 4, < 21 => 5, < 31 => 6, _ => 7 }))
            Get<IProgressDataProvider>().PlayerCompletedABoardRuleTutorial(key);
        // Keeps the order of BoostKind.All, which the indexes below rely on: the perk is first and
        // is equipped on its own from level 8; the others join from levels 11, 21 and 31.
        var boosts = BoostKind.All.Select(kind => assets.GetComponent<Powerup>(kind.PowerupId)!).ToArray();
        if (level >= 8) player.Loadout.EquipPerk(boosts[0]);
        if (level >= 11) player.Loadout.SetBoosts(level < 21 ? [boosts[3]] : level < 31 ? [boosts[3], boosts[1]] : boosts[1..]);
    }

    /// <summary>
    /// Closes cards until the match runs. If the opponent moves first, this also waits for that
    /// move.
    /// </summary>
    private void Begin(int level)
    {
        Flow.ChallengeCharacter(Get<ISagaService>().GetLevelCharacterProfile(level));
        _host.RunUntil(() =>
        {
            CloseCards();
            return Get<IBoardGameService>().IsMatchRunning && IsMyTurn;
        });
    }

    private void Tap(int slot)
    {
        Emit(new SlotIndexSignal { SourceView = nameof(SlotAgent), SlotIndex = slot });
        _host.Run(.1f);
    }

    /// <summary>
    /// Also checks the listeners, because the turn may have passed to the player while they are
    /// still busy with the previous move. False before the first turn.
    /// </summary>
    private static bool IsMyTurn => Match.TryGetLastTurn(out var turn)
        && turn.TurnPlayerId == Match.MatchParameters.PlayerId
        && !Get<IBoardGameService>().VarnoloCoreService!.AreListenersBusy();

    /// <summary>
    /// Plays at most one highlight per check until the given step is current, and leaves that step
    /// unplayed. FollowLessonTo(2) thus plays steps 0 and 1. A step without highlight data is
    /// waited out. The match must have a lesson.
    /// </summary>
    private void FollowLessonTo(int step) => _host.RunUntil(() =>
    {
        var current = Steps!.CurrentStep!;
        if (current.StepIndex == step) return true;
        if (IsMyTurn && current.Highlight is { Data: { } data })
        {
            if (data.BoostId != null) Emit(new BoostSignal { SourceView = "BoostBar", BoostType = data.BoostId });
            else Emit(new SlotIndexSignal { SourceView = nameof(SlotAgent), SlotIndex = data.SlotIndex });
        }
        return false;
    });

    /// <summary>
    /// Runs after each test. The host goes first, so that the game no longer uses the folder when
    /// it is deleted. The board and the options are static and would otherwise carry over to other
    /// tests.
    /// </summary>
    public void Dispose()
    {
        _host.Dispose();
        WholeGame.SetNewerBoard(true);
        GameOptions.Current = new();
        TestFolder.Delete(_folder);
    }
}
