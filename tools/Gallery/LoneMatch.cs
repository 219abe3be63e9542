/*
 * Plays a single match on the board scene from given match parameters, either the caller's or the
 * default three rounds. Build puts a Game and a LoneMatch on one node. Start then waits for the
 * game, finds or loads the board scene, initializes that scene's match controller and starts the
 * match. If the main scene isn't loaded, Start also adds that scene's managers to the board and
 * initializes the board's sound effects itself.
 */
using Stagix;
using Varnolo.App;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Boards;
using Varnolo.Core.Services;
using Varnolo.Match.Ai;
using Varnolo.Match.Ai.Filters;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;

namespace Gallery;

/// <summary>A match on the real board that doesn't belong to a level. Tests and benchmarks use it too.</summary>
/// <param name="awaitReady">Returns a task that is awaited before the match starts.</param>
sealed class LoneMatch(MatchParameters parameters, Func<Task> awaitReady) : Stagelet
{
    private const string PlayerId = "player", OpponentId = "bot";

    /// <summary>Builds the board without anything around it.</summary>
    public static Stagenode Build(MatchParameters? parameters = null)
    {
        var game = new Game();
        // The lambda reads game.Started when Start runs, not while the node is being built.
        return new("Match") { game, new LoneMatch(parameters ?? CreateParameters(), () => game.Started) };
    }

    /// <summary>Three rounds against a bot, with every boost.</summary>
    public static MatchParameters CreateParameters() => new()
    {
        PlayerId = PlayerId,
        OpponentId = OpponentId,
        StartingPlayerId = PlayerId,
        GameMode = GameModeType.PvE,
        BoardSkin = BoardLook.Wood.Id,
        PlayerStoneSkin = StoneSet.Glass.Id,
        OpponentStoneSkin = StoneSet.Glass.Id,
        Metadata = new PvEMatchMetadata { OpponentName = Cast.All[1].Id },
        PlayerMatchInventory = CreateBoosts(3),
        OpponentMatchInventory = CreateBoosts(1),
        RoundParameters = [CreateRound(15), CreateRound(20), CreateRound(25)],
        DrawAddStonesLayout = new ClassicBoardLayout(1),
        MatchModifiers =
        [
            new CaptureModifier { EnableHints = true },
            new ExtraMoveModifier { EnableHints = true },
            new BoostModifier(),
            new AlternatingStartingPlayerModifier(),
            new YNWAHintModifier(new() { Frequency = 100, Delay = 3 }),
        ],
    };

    /// <summary>
    /// Nothing can await this async void method. Control returns to its caller at the first
    /// unfinished await, so the match can begin well after Start was called.
    /// </summary>
    protected override async void Start()
    {
        await awaitReady();
        // Checked once, before the board may load, so that both steps that depend on it make the
        // same choice.
        var lacksMainScene = Stage.Scenes.Find(MainScene.BuildIndex) == null;
        var board = Stage.Scenes.Find(BoardScene.BuildIndex) ?? await Stage.Scenes.Load(BoardScene.BuildIndex).Done;
        if (lacksMainScene) board.Add(MainScene.BuildManagers());
        // The controller is registered for the board scene, so look it up only once that scene is
        // there.
        var matches = ServicesConfigurationProvider.Instance.GetSceneScopedServicesConfiguration(BoardScene.BuildIndex)
            .Registry.GetService<IMatchController>()!;
        await matches.Initialize();
        if (lacksMainScene) Stage.Scenes.FindFirst<BoardGameSFX>()!.Init();
        matches.StartMatch(parameters);
    }

    private static MatchInventory CreateBoosts(int count) =>
        new() { Items = [.. BoostRule.All.Select(boost => new MatchInventoryItem { Id = boost.Type, Count = count })] };

    private static RoundParameters CreateRound(int target) => new()
    {
        BoardLayout = new ClassicBoardLayout(4),
        TargetScore = target,
        RoundModifiers =
        [
            new()
            {
                Name = RoundModifierType.AI,
                ModifierConfig = new AIConfig { MaximumWaitSeconds = 2, SearchDepthOverride = 1, MoveFilterConfigs = [new RandomConfig()] },
            },
        ],
    };
}
