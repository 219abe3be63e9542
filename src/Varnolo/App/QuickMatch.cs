/*
 * Plays matches against a bot on the board scene, either on its own or beside a main scene that is
 * already loaded. Build pairs it with a Game; Start waits for that game, gets the board and its
 * match controller, registers this object as a move listener and starts the first match. Further
 * matches come from calls to StartMatch, which needs the controller that Start sets. During a
 * match, OnMove sets the end of a short pause and IsBusy reports whether it has passed.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Boards;
using Varnolo.Core.Services;
using Varnolo.Match.Ai;
using Varnolo.Match.Ai.Filters;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;

namespace Varnolo.App;

/// <summary>The game as nothing but a match of three rounds against the bot, and another one after it.</summary>
public sealed class QuickMatch : Stagelet, IMoveListener
{
    /// <summary>
    /// OpponentId has to stay a constant, because OnMove uses it in a pattern.
    /// </summary>
    private const string PlayerId = "player", OpponentId = "bot";

    /// <summary>The time in which everybody shall see that the opponent is to move.</summary>
    private const float BreathSeconds = .35f;

    /// <summary>
    /// Needs at least two characters. The Id of this one also serves as the opponent's name in the
    /// metadata.
    /// </summary>
    private static readonly Character Opponent = Character.All[1];

    /// <summary>
    /// A function instead of a task, so that the game's Started is read when Start runs and not
    /// while Build is still putting the nodes together.
    /// </summary>
    private readonly Func<Task> _isReady;
    private IMatchController _matchController = null!;
    private double _breathEnd;

    /// <param name="isReady">What has to stand before the match.</param>
    public QuickMatch(Func<Task> isReady) => _isReady = isReady;

    /// <summary>What the next match is played with.</summary>
    public MatchParameters Parameters { get; set; } = CreateParameters();

    public string MoveListenerType => MoveType.All;

    /// <summary>
    /// If the opponent's turn starts at 10.0, this is true until the clock reaches 10.35. The
    /// player's turns leave the end time as it is.
    /// </summary>
    public bool IsBusy => Stage.Clock.Time < _breathEnd;

    public static Stagenode Build(MatchParameters? parameters = null)
    {
        var game = new Game();
        return new("Quick match") { game, new QuickMatch(() => game.Started) { Parameters = parameters ?? CreateParameters() } };
    }

    /// <summary>
    /// Creates new inventories, rounds and modifiers with each call, so matches don't share these
    /// objects. From round to round the target rises from 15 to 25 and the bot's skill value from
    /// 40 to 80.
    /// </summary>
    public static MatchParameters CreateParameters() => new()
    {
        PlayerId = PlayerId,
        OpponentId = OpponentId,
        StartingPlayerId = PlayerId,
        GameMode = GameModeType.PvE,
        BoardSkin = BoardLook.Wood.Id,
        PlayerStoneSkin = StoneSet.Glass.Id,
        OpponentStoneSkin = StoneSet.Glass.Id,
        Metadata = new PvEMatchMetadata { OpponentName = Opponent.Id },
        // Who follows the hints wins nine matches of ten, who taps at random loses as many.
        PlayerMatchInventory = CreateBoosts(3),
        OpponentMatchInventory = CreateBoosts(1),
        RoundParameters = [CreateRound(15, skill: 40), CreateRound(20, skill: 60), CreateRound(25, skill: 80)],
        DrawAddStonesLayout = new ClassicBoardLayout(1),
        MatchModifiers =
        [
            new CaptureModifier { EnableHints = true },
            new ExtraMoveModifier { EnableHints = true },
            new BoostModifier(),
            new AlternatingStartingPlayerModifier(),
            new YNWAHintModifier(new() { Frequency = 100, Delay = 3 }),
            new StoneSpeedMatchModifier(new() { GlobalSpeedMultiplier = 2.5f, GlobalDurationMultiplier = .6f }),
        ],
    };

    public void OnMove(ProcessedMove processedMove)
    {
        // An extra move sets the end time anew instead of adding to it: one at 12.0 makes it
        // 12.35.
        if (processedMove.MovePlayed.MoveData is StartTurnMoveData { TurnPlayerId: OpponentId } or ExtraMoveData { TurnPlayerId: OpponentId }) _breathEnd = Stage.Clock.Time + BreathSeconds;
    }

    public void StartMatch()
    {
        _matchController.StartMatch(Parameters);
        // The parameters just used belong to the running match. Whoever wants other than the
        // default ones must set them before each call.
        Parameters = CreateParameters();
    }

    protected override async void Start()
    {
        await _isReady();
        // Checked after the wait, so that a main scene loaded by then is found. Only without one
        // does this method add the managers and initialize the board's sounds itself.
        var isAlone = Stage.Scenes.Find(MainScene.BuildIndex) == null;
        var board = Stage.Scenes.Find(BoardScene.BuildIndex) ?? await Stage.Scenes.Load(BoardScene.BuildIndex).Done;
        if (isAlone) board.Add(MainScene.BuildManagers());
        var services = ServicesConfigurationProvider.Instance.GetSceneScopedServicesConfiguration(BoardScene.BuildIndex).Registry;
        _matchController = services.GetService<IMatchController>()!;
        await _matchController.Initialize();
        // Registered before the match starts, so that no turn is missed.
        services.GetService<IVarnoloCoreService>()!.RegisterMoveListener(this);
        if (isAlone) Stage.Scenes.FindFirst<BoardGameSFX>()!.Init();
        StartMatch();
    }

    /// <summary>
    /// TakeOne comes once whatever the count is; the other three come count times. So 3 gives ten
    /// boosts in total, and 1 gives four.
    /// </summary>
    private static MatchInventory CreateBoosts(int count) => new()
    {
        Items = [new() { Id = BoostType.TakeOne, Count = 1 }, .. ((string[])[BoostType.Swap, BoostType.BackOne, BoostType.Incinerate]).Select(boost => new MatchInventoryItem { Id = boost, Count = count })],
    };

    private static RoundParameters CreateRound(int target, int skill) => new()
    {
        BoardLayout = new ClassicBoardLayout(4),
        TargetScore = target,
        RoundModifiers =
        [
            new()
            {
                // The AI's settings are part of the round, which is how the bot can play
                // differently in each one.
                Name = RoundModifierType.AI,
                ModifierConfig = new AIConfig
                {
                    MaximumWaitSeconds = 2,
                    SearchDepthOverride = 1,

                    // Among equally good moves chance decides, so that no two matches are alike.
                    MoveFilterConfigs = [new LegacySkillFilterData { BaseDifficultyPercentile = skill }, new RandomConfig()],
                },
            },
        ],
    };
}
