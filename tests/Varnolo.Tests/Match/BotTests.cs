/*
 * Checks the bots from single decisions up to whole matches. Tests of complete play use Start,
 * which gives the rounds their bot settings and starts the core and then the bots, and Tick, which
 * advances simulated time by .05 seconds. Moves submitted through FakeInputController can be
 * refused by a test. Other tests call the move ranker, the skill filter or the boost tactics
 * directly with hand-built boards. On these, slots 0 to 5 are the player's pits and 6 their store,
 * 7 to 12 the opponent's pits and 13 the opponent's store.
 */
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Ai;
using Varnolo.Match.Ai.Filters;
using Varnolo.Match.Ai.Profiles;
using Varnolo.Match.Ai.Search;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Levels;
using Varnolo.Tests.Config;

namespace Varnolo.Tests.Match;

/// <summary>
/// xUnit creates an instance for each test case, so the table, the bots and the input controller
/// start fresh every time.
/// </summary>
public sealed class BotTests : IDisposable
{
    private readonly ConfigWorld _world = new(ownResources: false);
    private readonly AIService _bots = new();
    private readonly FakeInputController _input = new();
    private readonly MatchTable _table;

    public BotTests()
    {
        // The features and bot profiles go into the world first, because the table is built on the
        // world's registry.
        _world.Registry.RegisterService<IFeaturesConfigProvider>(FeaturesConfig.Instance);
        _world.Load(BotProfileConfig.Instance);
        _table = new(registry =>
        {
            registry.RegisterService<IInputController>(_input);
            registry.RegisterService<IBotProfileConfigProvider>(BotProfileConfig.Instance);
            registry.RegisterService<IBotProfileDataProvider>(new BotProfileDataProvider());
            registry.RegisterService<IAIService>(_bots);
        }, _world.Registry);
        // Wait returns false after a minute, so an initialization that gets stuck fails the test
        // instead of hanging it.
        Assert.True(_bots.Initialize().Wait(TimeSpan.FromMinutes(1)));
        // The controller passes itself along with its moves, so the core has to know it as a
        // submitter.
        _table.Core.RegisterMoveSubmitter(_input);
    }

    /// <summary>An input controller without a board.</summary>
    private sealed class FakeInputController() : BaseService(autoInitialize: false), IInputController
    {
        /// <summary>
        /// Subscribers are dropped, since the selected boost stays null and there is no change to
        /// announce.
        /// </summary>
        public event Action<string?>? SelectedBoostChanged { add { } remove { } }
        public string? SelectedBoost => null;

        private IVarnoloCoreService _core = null!;

        /// <summary>Whether a move is accepted. By default, all are.</summary>
        public Predicate<Move> Accepts { get; set; } = _ => true;

        /// <summary>
        /// The test's predicate is asked first, so a refused move doesn't reach the core.
        /// </summary>
        public bool CanSubmitMove(Move move) => Accepts(move) && _core.CanSubmitMove(move, this);
        public bool TrySubmitMove(Move move, bool forceMove = false) => Accepts(move) && _core.TrySubmitMove(move, this, forceMove);
        public bool TrySubmitRemoteMove(Move move, bool forceMove = false) => false;
        public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _core);
        protected override Task OnInitialize() => Task.CompletedTask;
    }

    public void Dispose() => _world.Dispose();

    [Fact]
    public void Two_bots_play_every_match_to_the_end()
    {
        using var log = new ErrorLog();
        // The fixed seed gives the same sequence of busy frames and late thoughts whenever the
        // test runs.
        var random = new Random(5);
        for (var i = 0; i < 24; i++)
        {
            // The remainders by 4 and 3 combine into twelve different setups, each played twice.
            // Every fourth match has three rounds. The modifiers grow from the first three to four
            // with boosts and five with timed turns, so matches 2, 5, 8 and so on are the timed
            // ones.
            var parameters = MatchTable.Parameters(
                i % 4 == 0 ? 3 : 1,
                20,
                [.. new IMatchModifier[]
                {
                    new KeepPlayingModifier(),
                    new CaptureModifier(),
                    new ExtraMoveModifier(),
                    new BoostModifier(),
                    new TimedModeModifier(5, 1),
                }.Take(3 + i % 3)]);
            Start(parameters, GameModeType.Bot);
            _table.PlayToTheEnd($"Match {i}", () =>
            {
                // In about one frame of eight the table is busy, so the bots also have to cope
                // with being held up.
                _table.IsBusy = random.Next(8) == 0;

                // In timed matches, the bots often finish thinking too late.
                Tick(waitsForThoughts: i % 3 != 2 || random.Next(50) == 0);
            });
        }
        Assert.Empty(log.Errors);
        // Guards the test itself: without a boost and a timeout somewhere in the matches, those
        // paths would go unchecked.
        Assert.Contains(MoveType.Boost, _table.ShownTypes);
        Assert.Contains(MoveType.TurnTimedOut, _table.ShownTypes);
    }

    [Fact]
    public void Nothing_runs_after_the_board_is_disposed()
    {
        Start(MatchTable.Parameters(), GameModeType.Bot);
        // Ten frames are half a second, less than the minimum wait of .6 seconds set in Start, so
        // the disposal comes before that wait can have passed.
        for (var i = 0; i < 10; i++) Tick();
        _bots.Dispose();
        _table.Core.Dispose();
        Assert.False(_table.Hooks.HasListeners);
    }

    [Fact]
    public void A_bot_whose_move_is_refused_plays_another_one()
    {
        // Of the opponent's pits, slot 9 alone is accepted. The slots below 7 stay open for the
        // player's side.
        _input.Accepts = move => move.MoveData is SowMoveData { SlotIndex: 9 } or SowMoveData { SlotIndex: < 7 };
        // Slot 9 holds a single stone that gets no further than slot 10. It gains nothing by
        // itself, so it makes a good last resort after refusals.
        var parameters = MatchTable.On([4, 4, 4, 4, 4, 4, 0, 4, 4, 1, 4, 4, 4, 0], target: 20);
        parameters.StartingPlayerId = MatchTable.Other;
        Start(parameters, GameModeType.PvE);
        // Gives up after 600 frames, or 30 simulated seconds, so a bot that never finds the
        // accepted move fails the assertion below.
        for (var i = 0; i < 600 && !_table.ShownTypes.Contains(MoveType.Sow); i++) Tick();
        Assert.Contains(_table.Shown, move => move.MovePlayed.MoveData is SowMoveData { SlotIndex: 9, PlayerId: MatchTable.Other });
    }

    [Fact]
    public void Using_a_boost_makes_the_opposing_bot_slightly_weaker()
    {
        var announced = new List<string?>();
        _bots.OnBoostAboutToBeUsed += (boost, _) => announced.Add(boost);
        var parameters = MatchTable.On([1, 1, 1, 1, 1, 1, 9, 1, 1, 1, 1, 1, 1, 18], target: 20, new BoostModifier(), new CaptureModifier());
        // The bot owns a boost, so the empty list at the end says that it chose not to announce
        // one, rather than that it had none.
        parameters.OpponentMatchInventory = new() { Items = [new() { Id = BoostType.Incinerate, Count = 1 }] };
        Start(parameters, GameModeType.PvE);
        for (var i = 0; i < 30; i++) Tick();
        Assert.True(_table.TrySubmitMove(_table.BoostMove(MatchTable.Me, BoostType.Swap, 2)));
        for (var i = 0; i < 30; i++) Tick();
        // The bots change the configuration inside the match parameters, so the result can be read
        // from there. The skill begins at 100 and loses the 7 points of
        // BoostUsageDifficultyDecrease, which leaves 93.
        var skill = ((AIConfig)parameters.RoundParameters[0].RoundModifiers![0].ModifierConfig!).SkillFilter!;
        Assert.Equal(93, skill.BaseDifficultyPercentile);
        Assert.Empty(announced);
    }

    [Theory]
    [InlineData(100, 5)]
    [InlineData(50, 3)]
    [InlineData(0, 0)]
    [InlineData(-20, 0)]
    public void Skill_determines_which_of_the_ranked_moves_a_bot_plays(int percentile, int expectedLead)
    {
        // Sorted from best to worst. Percentile 100 picks the first lead, 50 the middle one and 0
        // the last, and a negative percentile acts like 0. The 3 occurs twice so that equally good
        // moves are covered as well.
        int[] leads = [5, 3, 3, 1, 0];
        var parameters = MatchTable.Parameters();
        // The moves share their slot and board and differ in the resulting match, so a filter that
        // looked at the ranked board would see no difference between them.
        RankedMove[] moves = [.. leads.Select(stones => new RankedMove(MatchTable.SowMove(MatchTable.Me, 0), Board(0), After(stones)))];
        var filter = new LegacySkillDifficultyFilter(new() { BaseDifficultyPercentile = percentile, LossThreshold = 100 });
        var context = new MoveFilterContext(moves, parameters, MatchTable.Me, Board(0));
        var chosenMoves = filter.Apply(context);
        // Compares leads instead of positions, because either of the two moves with a lead of 3 is
        // a correct choice.
        Assert.All(chosenMoves, move => Assert.Equal(expectedLead, leads[Array.IndexOf(moves, move)]));
        // Openings vary, so that a round doesn't begin like the previous one.
        Assert.Equal(chosenMoves.Count, Enumerable.Range(0, 99).Select(_ => filter.Apply(context with { IsOpening = true })[0]).Distinct().Count());

        // Creates the match after a move, with these stones in the store. The board of the ranked move itself has an empty store, because captured
        // stones only arrive there when the rules are applied.
        MatchData After(int stones) => new(parameters) { PlayedRounds = { new(0) { Turns = { new(MatchTable.Me, 0, Board(stones)) } } } };

        // Slot 6 is the store of the player for whom the moves are ranked, so its stones are that
        // player's lead over an otherwise empty board.
        static BoardStateData Board(int store) => BoardStateBuilder.BuildBoardState([0, 0, 0, 0, 0, 0, store, 0, 0, 0, 0, 0, 0, 0]);
    }

    /// <summary>The opponent can win by capturing five stones. None of the three moves gains anything, but one of them prevents that.</summary>
    [Theory]
    [InlineData(1, 3)]
    [InlineData(2, 1)]
    public void Bots_that_look_ahead_do_not_give_away_the_round_in_the_opening(int depth, int expectedMoveCount)
    {
        // The opponent's stone in slot 11 can step into the empty slot 12 and capture the four
        // stones opposite in slot 0. That makes five, and 15 + 5 reaches the target of 20. Sowing
        // slot 0 takes these stones away, while sowing slot 1 or 2 leaves them there.
        var parameters = MatchTable.On([4, 1, 3, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 15], target: 20, new CaptureModifier());
        var board = BoardStateBuilder.BuildBoardState(parameters.RoundParameters[0].BoardLayout);
        var match = new MatchData(parameters) { PlayedRounds = { new(0) { Turns = { new(MatchTable.Me, 0, board) } } } };
        var rules = new RuleHandlerRegistry(new(parameters.MatchModifiers), parameters).GetRuleHandlers();
        var moves = new MoveRanker(match, rules, default, MatchTable.Me) { MaxDepth = depth }
            .RankMoves(board, new(TimeSpan.FromSeconds(9)), includeBoostMoves: false);
        var filter = new LegacySkillDifficultyFilter(new() { BaseDifficultyPercentile = 100 });
        // At depth 1 the reply isn't seen, so all three moves look equal and remain. At depth 2
        // the two that allow the capture drop out.
        Assert.Equal(expectedMoveCount, filter.Apply(new(moves, parameters, MatchTable.Me, board) { IsOpening = true }).Count);
    }

    [Fact]
    public void A_bot_helping_the_player_makes_the_move_that_gains_least()
    {
        // The moves are ranked from best to worst by a bot that dislikes captures.
        MoveOutcome[] moves = [new(0, TurnEvents.ExtraMove), new(1, TurnEvents.None), new(6, TurnEvents.Capture)];
        var filter = new LegacySkillDifficultyFilter(new() { TunedPercentile = 100, BaseDifficultyPercentile = 0 });
        // Index 1 is expected although index 0 has the smaller number, because the extra move
        // there is worth something too. The capture at index 2 gains most.
        Assert.Equal(1, Assert.Single(filter.Choose(moves, 0, new int[moves.Length]).ToArray()));
    }

    [Theory]
    [InlineData(BoostType.Incinerate, new[] { 0, 0, 0, 0, 6, 1 }, new[] { 1, 1, 1, 1, 1, 1 }, 4)]
    [InlineData(BoostType.Incinerate, new[] { 2, 2, 2, 2, 5, 2 }, new[] { 2, 2, 2, 2, 2, 2 }, -1)]
    [InlineData(BoostType.Swap, new[] { 1, 9, 1, 1, 1, 1 }, new[] { 1, 1, 1, 1, 1, 1 }, 11)]
    [InlineData(BoostType.Swap, new[] { 3, 3, 3, 3, 3, 3 }, new[] { 3, 3, 3, 3, 3, 3 }, -1)]
    public void A_boost_is_used_only_if_it_gains_more_than_it_costs(string boost, int[] opponentPits, int[] ownPits, int expectedSlot)
    {
        // The bot owns slots 7 to 12 and the store at 13, so the opponent's pits come first when
        // the board is put together.
        var rules = new CountedRules
        {
            Heuristics = default, OwnSide = SideSlots.Of(BoardSide.OpponentSide), TargetScore = 20, HasCaptures = true, HasExtraMoves = true, OwnBoosts = [new(boost, Cost: 1)],
        };
        // With three stones in the store the boost can be paid for. Burning slot 4 removes six
        // stones. Swapping slot 11 with slot 1 opposite trades one stone for nine, a gain of eight
        // for a cost of one.
        var isUsed = new BoostTactics().TryChoose(rules, CountedBoard.Of([.. opponentPits, 0, .. ownPits, 3]), eagerness: 0, minGain: 1, out var boosted);
        Assert.Equal(expectedSlot >= 0, isUsed);
        // The chosen boost is looked at only after a success, and -1 stands for no boost in the
        // test data.
        Assert.Equal(expectedSlot, isUsed ? boosted.Slot : -1);
        // The same boards with an empty store: the cost can't be paid, so no boost is used however
        // much it would gain.
        Assert.False(new BoostTactics().TryChoose(rules, CountedBoard.Of([.. opponentPits, 0, .. ownPits, 0]), eagerness: 0, minGain: 1, out _));
    }

    /// <summary>
    /// In the first case the opponent leads and has one stone left, so burning it would end the round. In the second one the bot needs only
    /// one more stone, and a boost costs one.
    /// </summary>
    [Theory]
    [InlineData(new[] { 0, 0, 0, 0, 1, 0, 9, 3, 1, 1, 0, 1, 4, 4 })]
    [InlineData(new[] { 4, 4, 4, 4, 4, 4, 0, 1, 0, 0, 0, 0, 1, 11 })]
    public void A_boost_is_not_used_if_it_gives_the_round_away(int[] stones)
    {
        // In the second case, the stone in slot 12 steps into the store and makes 11 + 1 = 12,
        // which wins at once. Paying for a boost first would leave 10, and the same move would
        // reach only 11.
        var rules = new CountedRules
        {
            Heuristics = default, OwnSide = SideSlots.Of(BoardSide.OpponentSide), TargetScore = 12, HasCaptures = true, HasExtraMoves = true, OwnBoosts = [new(BoostType.Incinerate, Cost: 1)],
        };
        Assert.False(new BoostTactics().TryChoose(rules, CountedBoard.Of(stones), eagerness: 3, minGain: 3, out _));
    }

    [Fact]
    public void Bots_of_any_skill_take_a_win_and_avoid_ending_a_round_they_are_losing()
    {
        // A percentile of 0 otherwise picks the worst move, which would be index 1, so index 0
        // shows that a win comes before skill.
        MoveOutcome[] victory = [new(1, TurnEvents.ScoreVictory | TurnEvents.OwnVictory), new(0, TurnEvents.None)];
        // By its number -3 is better than -4, but that move empties a side of the board and ends
        // the round while the bot is behind. Even the most skilled bot has to prefer index 1.
        MoveOutcome[] defeat = [new(-3, TurnEvents.Capture | TurnEvents.EmptyBoardSide), new(-4, TurnEvents.None)];
        var unskilled = new LegacySkillDifficultyFilter(new() { BaseDifficultyPercentile = 0 });
        Assert.Equal(0, Assert.Single(unskilled.Choose(victory, 0, new int[2]).ToArray()));
        var skilled = new LegacySkillDifficultyFilter(new() { BaseDifficultyPercentile = 100 });
        Assert.Equal(1, Assert.Single(skilled.Choose(defeat, -5, new int[2]).ToArray()));
    }

    /// <summary>Capturing first would win by more, but then it would be the opponent's turn.</summary>
    [Fact]
    public void A_bot_wins_as_soon_as_it_can()
    {
        // The three stones in slot 11 go to slots 12, 13 and 0. One of them lands in the store,
        // and 11 + 1 reaches the target of 12 right away.
        var parameters = MatchTable.On([0, 3, 0, 0, 0, 0, 0, 0, 1, 0, 0, 3, 0, 11], target: 12, new CaptureModifier(), new ExtraMoveModifier());
        var board = BoardStateBuilder.BuildBoardState(parameters.RoundParameters[0].BoardLayout);
        var match = new MatchData(parameters) { PlayedRounds = { new(0) { Turns = { new(MatchTable.Other, 0, board) } } } };
        var rules = new RuleHandlerRegistry(new(parameters.MatchModifiers), parameters).GetRuleHandlers();
        // Captures and stones in the store carry weight here, so a longer line that collects more
        // could compete with the immediate win.
        var weights = new HeuristicsData(WinWeight: 100, ExtraMoveWeight: 1, CaptureWeight: 2, StoreValueWeight: 2, BoostWeight: 0);
        var ranker = new MoveRanker(match, rules, weights, MatchTable.Other) { MaxDepth = 3 };
        // The depth of 3 lets the ranker see such longer lines, yet the move ranked first has to
        // be one that ends the round.
        Assert.True(ranker.RankMoves(board, new(TimeSpan.FromSeconds(9)), includeBoostMoves: false)[0].IsOver());
    }

    [Theory]
    [InlineData(new[] { 4, 4, 4, 4, 4, 4 }, .6f, 1.7f)]
    [InlineData(new[] { 0, 0, 0, 0, 0, 9 }, .6f, .7f)]
    public void Bots_take_longer_when_they_have_more_moves_to_choose_from(int[] pits, float minSeconds, float maxSeconds)
    {
        // The bot chooses among six filled pits in one case and has a single move in the other,
        // where its wait should stay close to the minimum of .6 seconds.
        var parameters = MatchTable.On([4, 4, 4, 4, 4, 4, 0, .. pits, 0], target: 20);
        parameters.StartingPlayerId = MatchTable.Other;
        Start(parameters, GameModeType.PvE);
        var seconds = 0f;
        // Counts the same .05 seconds that Tick advances. Without a sowing move the loop stops at
        // 9 seconds, which lies outside both ranges and fails the test.
        for (; !_table.ShownTypes.Contains(MoveType.Sow) && seconds < 9; seconds += .05f) Tick();
        // The extra .2 seconds allow for four frames between the decision and the move being
        // shown.
        Assert.InRange(seconds, minSeconds, maxSeconds + .2f);
    }

    [Fact]
    public void A_bot_plays_for_the_target_score_of_the_current_round()
    {
        var parameters = MatchTable.Parameters(rounds: 2, target: 5);
        parameters.RoundParameters[1].TargetScore = 20;
        // The store already holds 6, more than the 5 needed in the first round. If the ranker used
        // that target, moves would count as winning, whereas no single move gets from 6 to 20.
        var board = BoardStateBuilder.BuildBoardState([4, 4, 4, 4, 4, 4, 6, 4, 4, 4, 4, 4, 4, 0]);
        var match = new MatchData(parameters) { PlayedRounds = { new(0), new(1) { Turns = { new(MatchTable.Me, 0, board) } } } };
        var ranker = new MoveRanker(match, new RuleHandlerRegistry(new(null), parameters).GetRuleHandlers(), default, MatchTable.Me);
        Assert.DoesNotContain(ranker.RankMoves(board, new(TimeSpan.FromSeconds(9)), includeBoostMoves: false), move => move.IsOver());
    }

    [Fact]
    public async Task The_hint_is_the_move_with_the_greatest_immediate_gain()
    {
        // Slot 0 steps into the empty slot 1 and captures the four stones in slot 11, five in
        // total. Slot 2 ends in the store and slot 5 passes it, and both bring one stone. The
        // extra move that slot 2 earns doesn't outweigh the capture.
        _table.Core.StartMatch(MatchTable.On([1, 0, 4, 0, 0, 2, 0, 4, 4, 4, 4, 4, 4, 0], target: 20, new CaptureModifier(), new ExtraMoveModifier()));
        _table.Settle();
        Assert.Equal(0, await YNWAHintOperations.GetBestMoveForYNWAHintAsync(_table.State.CurrentMatchData, _table.Core.GetRules()));
        // Without a match there is nothing to suggest, and -1 stands for no hint.
        Assert.Equal(-1, await YNWAHintOperations.GetBestMoveForYNWAHintAsync(null, []));
    }

    private void Start(MatchParameters parameters, string mode)
    {
        // Changes the given parameters in place and replaces the modifiers of every round. Each
        // modifier gets a configuration of its own, so a change to one of them doesn't show up in
        // the others.
        parameters.GameMode = mode;
        foreach (var round in parameters.RoundParameters)
            round.RoundModifiers = [.. new[] { RoundModifierType.AI, RoundModifierType.AIPlayerBot, RoundModifierType.AIOpponentBot }
                .Select(name => new RoundModifier
                {
                    Name = name,
                    ModifierConfig = new AIConfig
                    {
                        BotProfile = "tricksterBot",
                        SearchDepthOverride = 2,
                        MinimumWaitSeconds = .6f,
                        MaximumWaitSeconds = 1.6f,
                        ThinkingBufferSeconds = .5f,
                        BoostUsageDifficultyDecrease = 7,
                        MoveFilterConfigs = [new LegacySkillFilterData { BaseDifficultyPercentile = 100 }, new RandomConfig { Seed = 1 }],
                    },
                })];
        // The core comes first, so the match is already there when the bots begin.
        _table.Core.StartMatch(parameters);
        _bots.StartMatch();
    }

    // Runs a frame. Usually waits until the bots have finished thinking, because simulated time passes faster than they can think.
    private void Tick(bool waitsForThoughts = true)
    {
        // A threshold of -1 keeps SpinOnce from sleeping for a millisecond or more, which would
        // add up over the thousands of frames in a long match.
        var spin = new SpinWait();
        while (waitsForThoughts && _bots.IsThinking) spin.SpinOnce(sleep1Threshold: -1);
        _table.Hooks.Tick(.05f);
    }
}
