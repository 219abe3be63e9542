/*
 * Lets several players create, join, change and leave houses on one shared database, and checks
 * the rules that run in them. Join gives each player a cloud client, a syncer, a community and a
 * recorder of their own. Requests are posted to the host's main thread and answered later, through
 * listeners or promises. Do, GetFailure and Until therefore keep the host running until the
 * expected answer is there, and each step must be awaited before the next one builds on it.
 */
using Stagix;
using Varnolo.Debug.Qa;
using Varnolo.Match.Online;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Online.Kinnet;
using Varnolo.Online.Promises;
using Varnolo.Online.Realtime;

namespace Varnolo.Tests.Online;

public sealed class CommunityTests : IDisposable
{
    public sealed class Club : House
    {
        public string? motto;

        public override string Type => "club";
    }

    public sealed class Member : House.UserData
    {
        public int wins;
    }

    public sealed class ClubHouse : ExtendedHouse<Club, Member>
    {
        public int gamesPlayed;

        protected override void OnSetupRules() => Rules.Add(new Welcome());
    }

    /// <summary>Changes the motto of a house (a group of players) once, when a third player joins.</summary>
    public sealed class Welcome : House.Rule<ClubHouse>
    {
        public override string RuleId => "welcome";

        public override Trigger ShouldTriggerOn => Trigger.UserJoin;

        /// <summary>
        /// Checking Complete keeps the rule from running again when somebody leaves a house of
        /// three and another player takes the place.
        /// </summary>
        protected override bool OnShouldRun(ClubHouse house, Trigger trigger) => house.Users.Count == 3 && !house.GetRule<Welcome>()!.Complete;

        protected override void OnRun(ClubHouse house, Trigger trigger) => house.External!.motto = "Three!";
    }

    /// <summary>Records every event that it's notified of.</summary>
    private sealed class EventRecorder :
        Community.InitializedListener, Community.HouseCreateListener<ClubHouse>, Community.HouseJoinedListener<ClubHouse>,
        Community.HouseLeaveListener<ClubHouse>,
        Community.RuleListener<ClubHouse, Welcome>, Community.FailListener<Fail.HouseJoin<ClubHouse>>,
        Community.FailListener<Fail.HouseFindAndJoin<ClubHouse, Club>>
    {
        /// <summary>
        /// Each entry ends with a space, which Do includes in its search. The text is never
        /// cleared, so waiting for an entry that is already there returns at once.
        /// </summary>
        public string Events { get; private set; } = "";
        /// <summary>
        /// The house last created or joined. Leaving it doesn't reset this.
        /// </summary>
        public ClubHouse? House { get; private set; }

        void Community.InitializedListener.OnInitialized() => Events += "live ";

        void Community.HouseCreateListener<ClubHouse>.OnHouseCreate(ClubHouse house)
        {
            Events += "created ";
            House = house;
        }

        void Community.HouseJoinedListener<ClubHouse>.OnHouseJoined(ClubHouse house)
        {
            // The count includes the player who has just joined, so the second member records
            // "joined:2".
            Events += $"joined:{house.Users.Count} ";
            House = house;
        }

        void Community.HouseLeaveListener<ClubHouse>.OnHouseLeave(ClubHouse house) => Events += "left ";
        /// <summary>
        /// Records the motto instead of the rule's id, which shows that OnRun has already taken
        /// effect.
        /// </summary>
        void Community.RuleListener<ClubHouse, Welcome>.OnRuleRun(ClubHouse house, Welcome rule) => Events += $"rule:{house.External!.motto} ";
        void Community.FailListener<Fail.HouseJoin<ClubHouse>>.OnFail(Fail.HouseJoin<ClubHouse> fail) => Events += "refused ";
        void Community.FailListener<Fail.HouseFindAndJoin<ClubHouse, Club>>.OnFail(Fail.HouseFindAndJoin<ClubHouse, Club> fail) => Events += "none ";
    }

    private sealed record Player(Community Community, FirebaseRealtimeDatabaseSyncer Syncer, EventRecorder Recorder)
    {
        public ExtendedOnlinePlayer Self => Community.GetSelf<ExtendedOnlinePlayer>()!;
    }

    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    private readonly HeadlessHost _host = new();
    private readonly List<EmbeddedCloud> _clouds = [];

    /// <summary>
    /// The folder goes last, because the clouds keep their files in it.
    /// </summary>
    public void Dispose()
    {
        _clouds.ForEach(static cloud => cloud.Dispose());
        _host.Dispose();
        TestFolder.Delete(_folder);
    }

    [Fact]
    public void Players_can_create_join_and_leave_a_group()
    {
        var players = Array.ConvertAll(["anna", "bert", "cleo", "dora"], name => Join(name));
        Assert.All(players, static player => Assert.Equal("live ", player.Recorder.Events));

        var anna = players[0];
        var club = House.Prepare<ClubHouse>("first", 3);
        Do(anna, "created", () =>
        {
            // The creator has to be added before the house is created. That makes anna its first
            // member, and the next player to join counts as the second.
            anna.Community.PrepareAndAddHouseUserData<Member>(club, anna.Self);
            anna.Community.CreateHouse(club);
        });
        // Each player waits for their outcome before the next one tries. Bert and cleo fill the
        // house of three, so dora is refused.
        foreach (var (player, outcome) in players[1..].Zip(["joined:2", "joined:3", "refused"]))
            Do(player, outcome, () => player.Community.JoinHouse<ClubHouse>("first", House.UserData.Build<Member>(club, player.Self)));
        // Posts nothing and only waits, since the rule's event may arrive after the event for
        // joining. It's cleo who gets it, as the third to join.
        Do(players[2], "rule:Three!", static () => { });
        Assert.Equal([0, 1, 2], players[2].Recorder.House!.Users.Select(static member => member.joinOrder).Order());

        // A full house isn't found until its list entry says that it has room again.
        Do(
            players[3],
            "none",
            () => players[3].Community.HouseFinder!.FindAndJoinHouse<ClubHouse, Club>(
                HouseFinder.Options.AnyHouse.Instance, House.UserData.Build<Member>(club, players[3].Self), 1));
        foreach (var player in players[..3]) Do(player, "left", () => player.Community.LeaveHouse(club));
        Assert.Empty(anna.Self.Houses);
        // With its last member gone, the house itself no longer exists.
        Assert.Equal(Error.HouseNotFound, GetFailure(() => anna.Syncer.GetHouse<Club>("first")));

        // The player's own record is still there after a restart.
        Assert.Equal(anna.Self.External.name, Join("anna").Self.External.name);
    }

    [Fact]
    public void Simultaneous_changes_by_several_players_are_all_applied()
    {
        var anna = Join("anna");
        var bert = Join("bert");
        var club = House.Prepare<ClubHouse>("busy", 5);
        Do(anna, "created", () =>
        {
            anna.Community.PrepareAndAddHouseUserData<Member>(club, anna.Self);
            anna.Community.CreateHouse(club);
        });
        var updateCount = 0;
        _host.Stage.MainThread.Post(() =>
        {
            // All requests are posted in one go, ten from each client, so they compete for the
            // same house. The function returns true to say that it changed something.
            for (var i = 0; i < 20; i++)
                (i % 2 == 0 ? anna : bert).Syncer.UpdateHouse(House.Prepare<ClubHouse>("busy", 5), static house => ++house.gamesPlayed > 0)
                    .Then(() => updateCount++);
        });
        Until(() => updateCount == 20);
        ClubHouse? updatedHouse = null;
        // Reads the stored house, as the local club object isn't what was updated. A lost change
        // would leave fewer than 20 games although all 20 requests succeeded.
        _host.Stage.MainThread.Post(() => anna.Syncer.GetInternalHouse<ClubHouse>("busy").Then(house => updatedHouse = house));
        Until(() => updatedHouse != null);
        Assert.Equal(20, updatedHouse!.gamesPlayed);
        // Returning false means that nothing was changed, and the request then fails with this
        // text.
        Assert.Equal("The house was not changed", GetFailure(() => anna.Syncer.UpdateHouse(club, static _ => false)));
    }

    [Fact]
    public void A_rule_can_run_without_a_listener()
    {
        using var log = new ErrorLog();
        var anna = Join("anna");
        var bert = Join("bert");
        // Bert joins third and triggers the rule, but his recorder no longer hears of it. The test
        // therefore waits for the motto itself.
        bert.Community.RemoveRuleListener<ClubHouse, Welcome>(bert.Recorder);
        var club = House.Prepare<ClubHouse>("quiet", 3);
        // Cleo is only an entry in the list and has no client. With her and anna in the house,
        // bert is the third member.
        club.Users = [new Member { Id = "cleo" }, House.UserData.Build<Member>(club, anna.Self)];
        Do(anna, "created", () => anna.Community.CreateHouse(club));
        Do(bert, "joined:3", () => bert.Community.JoinHouse<ClubHouse>("quiet", House.UserData.Build<Member>(club, bert.Self)));
        Until(() => bert.Recorder.House!.External!.motto == "Three!");
        Do(bert, "left", () => bert.Community.LeaveHouse(club));
        Assert.Empty(log.Errors);
    }

    [Fact]
    public void The_test_script_creates_a_player_group_and_announces_its_winner()
    {
        var script = new KinnetTestScript { Community = Join("tina").Community };
        var log = new LogRecorder();
        using var _ = Log.AddSink(log);
        // The script gets two steps in the scene before any of its actions is posted.
        _host.Stage.Scenes.Show("Test", new Stagenode("Community") { script });
        _host.Step(2);
        // The order matters, since the later actions work on the house that the first one creates.
        // The outcomes must match the log to the letter.
        foreach (var (action, outcome) in ((Action, string)[])[
            (script.Create, "Built haus testHaus"),
            (script.UpdateHouse, "Updated haus datatestHaus"),
            (script.UpdateHouseUser, "Ran rule announceWinner on house testHaus"),
        ])
        {
            _host.Stage.MainThread.Post(action);
            Until(() => log.Text.Contains(outcome, StringComparison.Ordinal));
        }
    }

    [Fact]
    public void Self_serialising_records_omit_their_index_and_id()
    {
        // The two fields are stored as "n" and "r", while Id and Index leave no key. That's why
        // the restored Id is null although it was "x".
        var map = new Guest { rank = 7, names = ["a", "b"], Id = "x", Index = 3 }.Serialize([]);
        Assert.Equal(["n", "r"], map.Keys.Order());
        var restored = SelfSerializer.CreateFrom<Guest>(map)!;
        Assert.Equal(7, restored.rank);
        Assert.Equal("a b", string.Join(' ', restored.names));
        Assert.Null(restored.Id);
        // A type that can't be restored this way gives null, not an exception.
        Assert.Null(SelfSerializer.CreateFrom(map, typeof(string)));
    }

    private sealed class LogRecorder : ILogSink
    {
        public string Text { get; private set; } = "";

        public void Write(LogLevel level, string message, Exception? exception) => Text += $"{message}\n";
    }

    private sealed class Guest : PlayerInfo
    {
        public int rank;
        public string[] names = [];
    }

    /// <summary>
    /// Using an account name again opens the same account file, which is how a test restarts a
    /// player. Returns only once the community is live.
    /// </summary>
    private Player Join(string account)
    {
        var cloud = new EmbeddedCloud(Path.Combine(_folder, "cloud.db"), Path.Combine(_folder, $"{account}.json"));
        _clouds.Add(cloud);
        var player = new Player(new(), new(cloud, "1.0.0"), new());
        _host.Stage.MainThread.Post(() =>
        {
            // The recorder is added before anything starts, or it could miss the "live " event.
            player.Community.AddListener(player.Recorder);
            player.Community.Setup(player.Syncer, new ExtendedOnlinePlayer { External = { name = account } });
            player.Syncer.Initialize();
        });
        Until(() => player.Community.IsLive);
        return player;
    }

    private void Do(Player player, string outcome, Action action)
    {
        _host.Stage.MainThread.Post(action);
        Until(() => player.Recorder.Events.Contains($"{outcome} ", StringComparison.Ordinal));
    }

    /// <summary>
    /// Returns the text up to the first colon, which leaves out any details after it. A request
    /// that succeeds never sets the text, so the wait runs into its deadline and fails the test.
    /// </summary>
    private string GetFailure(Func<Handler> request)
    {
        var failure = "";
        _host.Stage.MainThread.Post(() => request().Catch(text => failure = text));
        Until(() => failure != "");
        return failure.Split(':')[0];
    }

    /// <summary>
    /// Looks again every 5 milliseconds while the host keeps running, so posted actions and cloud
    /// answers get their turn. After 20 seconds it fails the test, so a missing event can't hang
    /// it.
    /// </summary>
    private void Until(Func<bool> isDone) => _host.Run(async () =>
    {
        var deadline = DateTime.UtcNow.AddSeconds(20);
        while (!isDone())
        {
            Assert.True(DateTime.UtcNow < deadline, "The expected event did not happen in time");
            await Task.Delay(5, TestContext.Current.CancellationToken);
        }
    });
}
