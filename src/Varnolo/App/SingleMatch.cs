/*
 * Runs matches against a bot without the main scene, starting the services it needs by itself.
 * Awake builds the sky, the names and the hidden result panel; Start then boots the services,
 * loads the board and begins the first match. OnMove waits for the move that ends the match and
 * shows the panel, whose button calls StartMatch for the next one. StartMatch relies on the panel
 * from Awake and the controller from Start, so both must be set first.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Board;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match;
using Varnolo.Match.Ai;
using Varnolo.Match.Ai.Filters;
using Varnolo.Match.Engine;
using Varnolo.Match.Engine.Board;
using Varnolo.Match.Engine.Flow;
using Varnolo.Match.Engine.Modifiers;
using Varnolo.Match.Engine.Moves;
using Varnolo.Match.Engine.Parameters;
using Varnolo.Match.Session;
using Varnolo.Sound;
using Type = Varnolo.Art.Type;

namespace Varnolo.App;

/// <summary>The game as nothing but a match of three rounds against the bot, and another one after it.</summary>
public sealed class SingleMatch : Stagelet, IMoveListener
{
    private const string PlayerId = "player", OpponentId = "bot", OpponentName = "Mira";

    /// <summary>
    /// Owned by this object: started as the first step of Start and disposed in OnDestroy.
    /// </summary>
    private readonly Bootstrapper _bootstrapper = new();
    private readonly Label _result = new("", Type.Headline);
    private Stagenode _resultPanel = null!;
    private IMatchController _matchController = null!;

    /// <summary>What the next match is played with.</summary>
    public MatchParameters Parameters { get; set; } = CreateParameters();

    public string MoveListenerType => MoveType.All;

    /// <summary>
    /// OnMove finishes its work within the call, so there is nothing to wait for.
    /// </summary>
    public bool IsBusy => false;

    public static Stagenode Build() => new("Single match") { new SingleMatch() };

    /// <summary>
    /// Creates a new set with each call. Select hands 15, 20 and 25 to CreateRound, which makes the
    /// three rounds in that order.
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
        Metadata = new PvEMatchMetadata { OpponentName = OpponentName },
        RoundParameters = [.. new[] { 15, 20, 25 }.Select(CreateRound)],
        DrawAddStonesLayout = new ClassicBoardLayout(1),
        MatchModifiers =
        [
            new CaptureModifier { EnableHints = true },
            new ExtraMoveModifier { EnableHints = true },
            new AlternatingStartingPlayerModifier(),
            new YNWAHintModifier(new() { Frequency = 6, Delay = 8 }),
            new StoneSpeedMatchModifier(new() { GlobalSpeedMultiplier = 2.5f, GlobalDurationMultiplier = .6f }),
        ],
    };

    public void OnMove(ProcessedMove processedMove)
    {
        // This listener receives moves of all types, so those that don't end the match are dropped
        // here.
        if (processedMove.MovePlayed.MoveData is not EndMatchMoveData end) return;
        // The comparison is with the player's id: "player" gives "YOU WIN!", another id gives
        // "MIRA WINS".
        _result.Text = end.WinningPlayerId == PlayerId ? "YOU WIN!" : $"{OpponentName.ToUpperInvariant()} WINS";
        _resultPanel.Active = true;
    }

    public void StartMatch()
    {
        _resultPanel.Active = false;
        _matchController.StartMatch(Parameters);
        // Replaced right after use, so the next match doesn't get the object that this one was
        // started with. Parameters set from outside thus count for one match only.
        Parameters = CreateParameters();
    }

    protected override void Awake()
    {
        _resultPanel = BuildResult();
        // Switched off before it joins the node, so that no empty result shows before the first
        // match.
        _resultPanel.Active = false;
        Node.Add(new Stagenode("Sky") { new FillsWindow(), new Picture(BackdropArt.Dusk) });
        Node.Add(BuildNames());
        Node.Add(_resultPanel);
        Node.Add(NoiseManager.Build());
    }

    protected override async void Start()
    {
        await _bootstrapper.Start();
        await ServicesConfigurationProvider.Instance.GetServicesConfiguration<GlobalApplicationServices>().Registry.GetService<ConfigsInitializer>()!.Initialize();
        await Stage.Scenes.Load(BoardScene.BuildIndex).Done;
        // The registry is looked up by the board's build index, so the scene has to be loaded
        // before this line.
        var services = ServicesConfigurationProvider.Instance.GetSceneScopedServicesConfiguration(BoardScene.BuildIndex).Registry;
        _matchController = services.GetService<IMatchController>()!;
        await _matchController.Initialize();
        // Has to precede StartMatch, so that the listener is in place for the whole match.
        services.GetService<IVarnoloCoreService>()!.RegisterMoveListener(this);
        Stage.Scenes.FindFirst<BoardGameSFX>()!.Init();
        StartMatch();
    }

    /// <summary>
    /// Runs even if the node goes away before Start has got through its steps.
    /// </summary>
    protected override void OnDestroy() => _bootstrapper.Dispose();

    /// <summary>
    /// The rounds differ only in their target; waiting time, search depth and the skill value of 60
    /// are the same in all three.
    /// </summary>
    private static RoundParameters CreateRound(int target) => new()
    {
        BoardLayout = new ClassicBoardLayout(4),
        TargetScore = target,
        RoundModifiers = [new() { Name = RoundModifierType.AI, ModifierConfig = new AIConfig { MaximumWaitSeconds = 2, SearchDepthOverride = 1, MoveFilterConfigs = [new LegacySkillFilterData { BaseDifficultyPercentile = 60 }] } }],
    };

    /// <summary>
    /// The two sides mirror each other around the centre. The left face spans -476 to -320 and the
    /// name beside it -304 to -104, which leaves a gap of 16; aligning the names outwards keeps
    /// each next to its face.
    /// </summary>
    private static Stagenode BuildNames() => new("Names", Rect.Around(0, 816, 996, 172))
    {
        new Picture(PanelArt.Panel),
        new Stagenode("Their face", Rect.Around(-398, -2, 156, 156)) { new Picture(PortraitArt.Portrait(Character.All[1], Palette.Opponent)) },
        new Stagenode("Own face", Rect.Around(398, -2, 156, 156)) { new Picture(PortraitArt.Portrait(Character.All[0], Palette.Player)) },
        new Stagenode("Opponent", Rect.Around(-204, 32, 200, 60)) { new Label(OpponentName.ToUpperInvariant(), Type.Name) { Align = TextAlign.Left } },
        new Stagenode("Player", Rect.Around(204, 32, 200, 60)) { new Label("YOU", Type.Name) { Align = TextAlign.Right } },
    };

    /// <summary>
    /// Not static, because it places this object's label and binds the button to its StartMatch.
    /// OnMove can later change the text without searching for the label.
    /// </summary>
    private Stagenode BuildResult() => new("Result", Rect.Around(0, 0, 860, 520))
    {
        new Picture(PanelArt.Panel),
        new Stagenode("Text", Rect.Around(0, 110, 800, 140)) { _result },
        new Stagenode("Again", Rect.Around(0, -110, 520, 150)) { new Picture(PanelArt.Go), new Label("PLAY AGAIN", Type.Button), new Button(StartMatch) },
    };
}
