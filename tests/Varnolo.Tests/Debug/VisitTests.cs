/*
 * Checks that play sessions are recorded, read back from their text file and replayed as they were
 * played. Some tests write a session with Write, or take a recorded tour, and pass it through
 * TestSequence.Load to Replay.Run, whose result holds the first failure or null. Others drive
 * single navigators and steps on a HeadlessHost or a TesterGame and collect what is reported in
 * ActionList or ScrollCounter. OwnMoves, ScreenState and the random generator are reached through
 * static members, so the tests compare with values taken beforehand and detach their handlers.
 */
using Newtonsoft.Json;
using Stagix;
using Varnolo.Boards;
using Varnolo.Debug.Qa;
using Varnolo.Debug.Visits;
using Varnolo.Languages;
using Varnolo.Match.Online.Identity;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Sagas;

namespace Varnolo.Tests.Debug;

public sealed class VisitTests : IDisposable
{
    private const string Header = "seed 7\ntime 2030-01-10T12:00:00Z\nlanguage en\nwindow 540 960\n";

    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so no two cases share this
    /// folder.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("visits").FullName;

    public void Dispose() => TestFolder.Delete(_folder);

    [Theory]
    [InlineData("0 press Main:Menu/Play PLAY .5 .5\n1 jump", "visit.txt:6: Unknown step: jump")]
    [InlineData("0 press Main:Menu/Play PLAY .5", "visit.txt:5: The position is missing")]
    [InlineData("0 pit two", "visit.txt:5: The pit is not a number: two")]
    [InlineData(" 0 pit 2", "visit.txt:5: Unexpected line")]
    [InlineData("0 type \"never closed", "visit.txt:5: The quotation marks don't match")]
    [InlineData("0 cheat gold 7", "visit.txt:5: There is no cheat 'gold'")]
    [InlineData("0 pit 2 3", "visit.txt:5: Too many words: 3")]
    public void An_invalid_session_is_rejected_with_its_file_and_line(string lines, string problem) =>
        Assert.Contains(problem, Assert.Throws<InvalidDataException>(() => TestSequence.Load(Write(lines))).Message);

    [Fact]
    public void A_path_tree_stores_common_prefixes_only_once()
    {
        var tree = new StringTree();
        // "/Row" is added after "/Row/Play" and becomes its sibling, although it is a prefix of
        // it. "/Row/Play/Sign" comes later than its own prefix, so it is stored below it as
        // "/Sign".
        tree.AddPaths(["Main:Menu/Row/Play", "Main:Menu/Row", "Main:Menu/Back", "Main:Menu/Row/Play/Sign"]);
        Assert.Equal("Main:Menu(/Row/Play(/Sign),/Row,/Back)", Write(tree));

        static string Write(StringTree node) => node.Children.Count == 0 ? node.Value : $"{node.Value}({string.Join(',', node.Children.Select(Write))})";
    }

    [Fact]
    public void A_recorded_session_is_read_back_unchanged()
    {
        var data = Directory.CreateDirectory(Path.Combine(_folder, "player")).FullName;
        File.WriteAllText(Path.Combine(data, "save.json"), "{}");
        File.WriteAllText(Path.Combine(data, "log.txt"), "long");
        // Sessions are created inside the player's data folder. This earlier one and log.txt are
        // there so that CopyData has something to leave out.
        TestSequence.Create(Path.Combine(data, "an earlier visit"), data, "");
        var written = TestSequence.Create(Path.Combine(data, "a visit"), data, "level 20, gems 500");
        var map = new ScreenState("Saga Settings", "");
        var board = new ScreenState("Board", "1 2 3");
        // The first button has a quotation mark, a vertical bar and a line break in its text,
        // which would break a format of lines and quoted words if they were written as they are.
        // The scroll covers just .0003, so its direction is lost if positions are rounded to three
        // decimals: .0121 and .0124 would both become .012.
        NavigationAction[] actions =
        [
            new ButtonNavigationAction(new("Main:Menu/Buy|<2", "A \"great\" deal | $4.99\nnow"), new(.25f, .5f), .6f) { ScreenState = map, Time = 1 },
            new PitNavigationAction(3) { ScreenState = board, Time = 2.5f },
            new DragNavigationAction(new("Main:Map", ""), new(.5f), [(0, new(1, 2)), (.2f, new(30, -4))]) { ScreenState = board, Time = 3 },
            new ScrollNavigationAction(new("Main:Map", ""), .7f, new(.0121f, 1), new(.0124f, 1)) { ScreenState = map, Time = 3.5f },
            new KeyNavigationAction(Key.A, KeyModifiers.Shift | KeyModifiers.Control) { ScreenState = map, Time = 4 },
            new CheatNavigationAction("gems 5, win") { ScreenState = map, Time = 5 },
        ];
        // Window and language aren't passed to Create, so they have to be recorded separately.
        written.RecordWindow(1012, 1800, Locale.Find("de")!);
        foreach (var action in actions) written.Record(action);

        var read = TestSequence.Load(written.Folder);
        Assert.Equal(written.RandomSeed, read.RandomSeed);
        Assert.Equal("level 20, gems 500", read.Cheats);
        Assert.Equal("de", read.Language);
        Assert.Equal((1012, 1800), read.Window);
        // Steps are compared by time, screen state and text form, because the objects read from
        // the file are different instances from the recorded ones.
        Assert.Equal(
            actions.Select(static action => (action.Time, action.ScreenState, $"{action}")),
            read.Steps.Select(static step => (step.Time, step.ScreenState, $"{step}")));
        // On the map, such a short distance is a third of a level.
        Assert.Equal("Right", read.Steps.OfType<ScrollNavigationAction>().Single().GetDirection());
        // The copy includes the player's data, but no logs or sessions.
        var copy = Path.Combine(_folder, "copy");
        read.CopyData(copy);
        Assert.Equal(["save.json"], Directory.EnumerateFileSystemEntries(copy).Select(Path.GetFileName));
    }

    /// <summary>A step waits for its button and reports what blocks it.</summary>
    [Theory]
    [InlineData("", null)]
    [InlineData("renamed", "\"BUY\" at Shop:Menu/Play")]
    [InlineData("covered", "it is covered by Shop:Menu/Other")]
    [InlineData("outside", "it is outside the window")]
    [InlineData("asleep", "it doesn't respond")]
    [InlineData("gone", "no such element")]
    public void A_press_that_cannot_be_replayed_reports_what_blocked_it(string obstacle, string? expectedReport)
    {
        using var host = new HeadlessHost();
        var label = new Label();
        var button = new Button(static () => { });
        var play = new Stagenode("Play", Rect.Around(0, 0, 200, 80)) { button, label };
        var menu = new Stagenode("Menu") { play };
        host.Stage.Scenes.Show("Shop", menu);
        label.Phrase = CombinedText.Untranslated("PLAY");
        // The press keeps the path and text that the button has at this moment. It must be created
        // after the label says PLAY and before the switch changes anything, or there would be no
        // difference to report.
        var press = new ButtonNavigationAction(Element.Of(play), new(.5f));
        // An empty obstacle matches no case, so the button stays pressable. "covered" adds a
        // larger node with its own button around the same point, after Play. "gone" renames the
        // node, so that the path Shop:Menu/Play leads nowhere.
        switch (obstacle)
        {
            case "renamed": label.Phrase = CombinedText.Untranslated("BUY"); break;
            case "covered": menu.Add(new Stagenode("Other", Rect.Around(0, 0, 300, 300)) { new Button(static () => { }) }); break;
            case "outside": play.Position = new(3000, 0); break;
            case "asleep": button.IsInteractable = false; break;
            case "gone": play.Name = "Start"; break;
        }
        host.Step();
        Difference? difference = null;
        // The step is asked again in each frame, as in a replay that waits for its button, and the
        // last answer counts. This also gives the changes above several frames to take effect.
        for (var i = 0; i < 5; i++)
        {
            difference = press.FindObstacle(host.Stage);
            host.Step();
        }
        if (expectedReport == null) Assert.Null(difference);
        else Assert.Contains(expectedReport, difference!.Actual);
    }

    [Fact]
    public void A_press_is_recorded_with_the_text_that_was_clicked()
    {
        using var host = new HeadlessHost();
        var label = new Label { Phrase = CombinedText.Untranslated("CLAIM 35") };
        host.Stage.Scenes.Show("Results", new Stagenode("Claim", Rect.Around(0, 0, 200, 80)) { new Button(static () => { }), label });
        host.Step();
        var recorded = new ActionList();
        var navigator = new ButtonNavigator();
        navigator.StartListeningAndRecording(recorded);
        navigator.OnReport(new(InputKind.Press));
        host.Run(.5f);
        // The label changes while the button is held down. The recorded text has to be the one at
        // the release, 45, not the 35 that was there at the press.
        label.Phrase = CombinedText.Untranslated("CLAIM 45");
        navigator.OnReport(new(InputKind.Release));
        Assert.Equal("CLAIM 45", Assert.IsType<ButtonNavigationAction>(Assert.Single(recorded.Actions)).Button.Text);
    }

    [Fact]
    public void A_drag_is_recorded_as_soon_as_the_player_switches_to_another_window()
    {
        using var host = new HeadlessHost();
        // As long as the map.
        var content = new Stagenode("Rows", Rect.Around(0, 0, 400, 100_000));
        host.Stage.Scenes.Show("Shop", new Stagenode("List", Rect.Around(0, 0, 400, 600)) { new ScrollView { Content = content }, content });
        host.Step();
        var scrolls = new ScrollCounter();
        // As the gate of the stage's input, the counter receives the reports caused by Press and
        // Move below and passes them to its navigator.
        host.Stage.Input.Gate = scrolls;
        host.Press(0, 0);
        for (var i = 1; i <= 10; i++)
        {
            host.Stage.Input.Move(new(0, i * .2f));
            host.Step();
        }
        // The test sends no release after the moves, so losing the focus has to end the drag. In
        // the 200 frames that follow, a count of 0 would mean that the drag was lost, and 2 that
        // it was recorded twice.
        host.Stage.HasFocus = false;
        for (var i = 0; i < 200; i++)
        {
            host.Step();
            scrolls.Update();
        }
        Assert.Equal(1, scrolls.Count);
    }

    [Fact]
    public void Moves_on_the_older_board_are_recorded_and_checked()
    {
        using var game = new TesterGame("level 12, board older");
        game.Host.Run(TesterGame.Get<GameEvent>().Initialize);
        BeginMatch();
        // The count isn't assumed to start at zero, so the wait below looks for an increase.
        var movesBefore = OwnMoves.Count;
        // Kept from before the tap, because a recorded move holds the board on which it was made,
        // not the one it leads to.
        var board = ScreenState.Now.Board;
        // The check remembers the board at this moment. It passes at once, and has to throw after
        // the move has changed the stones.
        var check = BoardTestConfirm.OnRecord();
        check.OnConfirm();

        // The first pit with stones in it, since an empty one offers no move. Its index is then
        // matched with SlotIndex to find the node to tap.
        var pit = Array.FindIndex(ScreenState.Stones!, static stones => stones > 0);
        game.Host.Tap(game.Host.Stage.Scenes.Roots.SelectMany(static root => root.AllBelow<SlotAgent>()).First(agent => agent.SlotIndex == pit).Node);
        game.Host.RunUntil(() => OwnMoves.Count > movesBefore, withinSeconds: 5);
        Assert.Equal(new OwnMove(pit, board), OwnMoves.Last);
        Assert.Throws<TestFailure>(check.OnConfirm);

        // The button shows the results at once, but a replay has to press it on the board.
        var qa = ManualTestManager.Instance!;
        qa.IsOn = true;
        game.Host.RunUntil(() => qa.Buttons.Exists(static button => button.Id == "Win"), withinSeconds: 5);
        var recorded = new ActionList();
        var navigator = new QANavigator();
        navigator.StartListeningAndRecording(recorded);
        qa.Call(qa.Buttons.Find(static button => button.Id == "Win")!);
        navigator.StopListeningAndRecording();
        // The action has to carry the screen on which the button was pressed. ActionList falls
        // back to the current screen if it gets none, and as the next line shows, that is no
        // longer the board.
        Assert.Equal(["Board"], recorded.Screens);
        Assert.NotEqual("Board", ScreenState.Now.Screen);

        // Otherwise, the last tap of this match could be recorded again in the next one.
        BeginMatch();
        // Count may go on from match to match, but Last has to be cleared when a new match begins.
        Assert.Null(OwnMoves.Last);

        // Returns when the player can move, so the board can be read and tapped right afterwards.
        // Starting a match may take up to 60 seconds of waiting.
        void BeginMatch()
        {
            TesterGame.Get<GameEvent>().ChallengeCharacter(TesterGame.Get<ISagaService>().GetLevelCharacterProfile(12));
            game.Host.RunUntil(() => OwnMoves.IsPossible, withinSeconds: 60);
        }
    }

    /// <summary>
    /// A tour is a recorded session. Random numbers and bots are repeatable, so its first moves always lead to the same boards. A difference is
    /// reported in three lines.
    /// </summary>
    [Fact]
    public void A_replay_reports_the_first_difference()
    {
        string[] lines = [.. File.ReadLines(Path.Combine(ToursFolder, "first steps", TestSequence.FileName))
            .TakeWhile(static line => !line.Contains("GameOver"))];
        // A check that a tester adds later doesn't change the moves after it.
        var firstMove = Array.FindIndex(lines, static line => line.Contains(" pit "));
        // Turns the board line before the first move into a check of the same stones: [6..] cuts
        // off "board ", so "board 4 4 4" becomes "0 stones 4 4 4". This relies on a board line
        // standing directly before the first move.
        lines = [.. lines[..firstMove], $"0 stones {lines[firstMove - 1][6..]}", .. lines[firstMove..]];
        var boardLine = Array.FindLastIndex(lines, static line => line.StartsWith("board "));
        var recordedBoard = lines[boardLine];
        // Replaces the single character after "board ", so "board 4 4 4" becomes "board 9 4 4".
        // The last board is chosen so that the replay has to get through all earlier steps without
        // a difference.
        lines[boardLine] = $"board 9{recordedBoard[7..]}";
        var session = Path.Combine(_folder, "different board");
        Directory.CreateDirectory(session);
        // The draw in draws.txt has the value 99, which lies outside the range in its own name, so
        // the real draw can't match it.
        File.WriteAllLines(Path.Combine(session, TestSequence.FileName), lines);
        // A random draw that differs from the recorded one is logged, but doesn't end the replay.
        File.WriteAllText(Path.Combine(session, "draws.txt"), "0 \"Range(0, 12)\" 99");
        // Has to exist before the replay starts, or the warning about the draw would be missed.
        using var log = new ErrorLog();
        var result = Replay.Run(TestSequence.Load(session));
        string[] report = result.Failure!.Split('\n');
        Assert.EndsWith($"visit.txt:{boardLine + 2}: {lines[boardLine + 1].Split(' ', 2)[1]}", report[0]);
        Assert.Equal(3, report.Length);
        // [5..] keeps the space after "board", so the stones follow the word in the message
        // directly.
        Assert.Equal($"  expected: the board{lines[boardLine][5..]}", report[1]);
        Assert.Equal($"  found: the board{recordedBoard[5..]}", report[2]);
        Assert.Single(log.Warnings, static line => line.Contains("Expected Range(0, 12):99"));
        Assert.True(File.Exists(result.Picture));
        File.Delete(result.Picture!);
    }

    /// <summary>
    /// A recorded press holds a position within its button and the button's text. Neither a wider
    /// window nor German words in place of the recorded ones may count as a difference.
    /// </summary>
    [Fact]
    public void A_session_can_be_replayed_in_another_window_size_and_language() =>
        Assert.Null(Replay.Run(TestSequence.Load(Path.Combine(ToursFolder, "there and back")), Locale.Find("de"), (1920, 1080)).Failure);

    [Fact]
    public void A_session_can_start_with_the_values_of_a_template()
    {
        // The template is stored in the data folder of the session itself, next to the visit.txt
        // that Write creates below, so the replay starts with it.
        var data = Directory.CreateDirectory(Path.Combine(_folder, TestSequence.DataName)).FullName;
        // The host is disposed at the end of this block, before the replay uses the same data
        // folder.
        using (var host = new HeadlessHost(dataFolder: data))
        {
            var connection = new ConnectionManager();
            host.Stage.Scenes.Show("Main", new Stagenode("Managers") { connection });
            var field = new TestField(connection, nameof(ConnectionManager.GoodPing)) { TestValue = true };
            host.Stage.Prefs.Set("TEST_TEMPLATES", JsonConvert.SerializeObject(new[] { new TestFieldTemplate("online", [field]) }));
        }
        // The cheat selects the template by its name, "online". The step then checks the result:
        // component ConnectionManager on node Managers of scene Main must have GoodPing set to
        // true.
        var session = Write("cheats template online\nscreen Board\n0 value Main:Managers-ConnectionManager GoodPing Boolean-true");
        Assert.Null(Replay.Run(TestSequence.Load(session)).Failure);
    }

    [Fact]
    public void Cheats_that_start_a_session_choose_the_same_rivals_in_every_replay()
    {
        var session = TestSequence.Load(Write("cheats level 60, event race\n0 end"));
        var rivals = DrawRivals();
        // Without this, two empty lists would count as equal and the test would prove nothing.
        Assert.NotEmpty(rivals);
        Assert.Equal(rivals, DrawRivals());

        List<float> DrawRivals()
        {
            var drawn = new List<float>();
            Varnolo.Core.Utilities.Random.OnRandomGenerated += Add;
            var result = Replay.Run(session);
            // The event is static, so the handler is removed before the assertion below can throw.
            // Otherwise, it would go on collecting draws of other tests.
            Varnolo.Core.Utilities.Random.OnRandomGenerated -= Add;
            Assert.Null(result.Failure);
            return drawn;

            void Add(string key, float value)
            {
                // The number of a name in the list.
                if (key == "Range(0, 500)") drawn.Add(value);
            }
        }
    }

    [Fact]
    public async Task Timers_in_a_replay_advance_with_its_frames()
    {
        var time = new StageTime(new(2030, 1, 10, 12, 0, 0, TimeSpan.Zero));
        var delay = Task.Delay(TimeSpan.FromSeconds(2), time, TestContext.Current.CancellationToken);
        // The delay takes 2 seconds: after 1.9 it must still be open, and after 2.1 it must be
        // over. No real time has to pass, because the delay gets its time from StageTime.
        time.Advance(1.9);
        Assert.False(delay.IsCompleted);
        time.Advance(.2);
        await delay;
        Assert.Equal(2.1, time.GetElapsedTime(0).TotalSeconds, 3);
    }

    private static string ToursFolder
    {
        // Climbs from the output folder of the tests until a folder contains tests/Tours. If there
        // is none, Path.GetDirectoryName returns null above the root and Path.Combine throws, so
        // the loop ends in any case.
        get
        {
            var folder = AppContext.BaseDirectory;
            while (!Directory.Exists(Path.Combine(folder, "tests", "Tours"))) folder = Path.GetDirectoryName(folder)!;
            return Path.Combine(folder, "tests", "Tours");
        }
    }

    /// <summary>
    /// Returns the folder rather than the file, because that is what TestSequence.Load expects. A
    /// second call in the same test replaces the first session.
    /// </summary>
    private string Write(string lines)
    {
        File.WriteAllText(Path.Combine(_folder, TestSequence.FileName), Header + lines);
        return _folder;
    }

    private sealed class ActionList : INavigationActionListener
    {
        public List<NavigationAction> Actions { get; } = [];

        public List<string> Screens { get; } = [];

        /// <summary>
        /// Without a screen state, the screen at the time of the call is noted, which may already
        /// differ from the one where the action began.
        /// </summary>
        public void OnExecutedNavigation(NavigationAction action, ScreenState? screenState = null)
        {
            Actions.Add(action);
            Screens.Add((screenState ?? ScreenState.Now).Screen);
        }
    }

    /// <summary>
    /// Sits between the stage's input and a ScrollNavigator: Keeps feeds the navigator, Update
    /// drives it once per frame, and the navigator calls back with each finished scroll.
    /// </summary>
    private sealed class ScrollCounter : IInputGate, INavigationActionListener
    {
        private readonly ScrollNavigator _navigator = new();

        public ScrollCounter() => _navigator.StartListeningAndRecording(this);

        public int Count { get; private set; }

        public void Update() => _navigator.Update();

        /// <summary>
        /// Answers false to each report, since the counter just listens and the list below has to
        /// scroll as usual.
        /// </summary>
        public bool Keeps(in InputReport report)
        {
            _navigator.OnReport(report);
            return false;
        }

        public void OnExecutedNavigation(NavigationAction action, ScreenState? screenState = null) => Count++;
    }
}
