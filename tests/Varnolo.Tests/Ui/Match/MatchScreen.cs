using Gallery;
using Stagix;
using Varnolo.App;
using Varnolo.Art;
using Varnolo.Boards;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Ai;
using Varnolo.Match.Ai.Filters;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Players;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Save;
using Varnolo.Ui.Match.Boosts;
using Varnolo.Ui.Navigation;

namespace Varnolo.Tests.Ui.Match;

/// <summary>The complete game with its menus, and a match that is played by tapping the board.</summary>
sealed class MatchScreen : IMoveListener, IDisposable
{
    public const string Me = "me", Bot = "bot";

    private readonly string _folder;

    /// <param name="folder">The data folder of an earlier run, or null for an empty one.</param>
    public MatchScreen(string? folder = null)
    {
        _folder = folder ?? Directory.CreateTempSubdirectory("varnolo").FullName;
        GameOptions.Current = new(GameMenu.Board);
        Host = new(dataFolder: _folder);
        Host.Stage.Scenes.Show("Game", Game.Build());
        Await(() => RunningGame.HasMenus(Host));
        Host.Run(() => Task.WhenAll(Get<IBoardGameService>().Initialize(), BoardServices.GetService<IMatchController>()!.Initialize()));
        Get<IBoardGameService>().RegisterMoveListener(this);
    }

    public HeadlessHost Host { get; }
    public List<ProcessedMove> ShownMoves { get; } = [];

    /// <summary>The stones in the player's pits and store, then in the bot's.</summary>
    public int[] Layout { get; init; } = [4, 4, 4, 4, 4, 4, 3, 4, 4, 4, 4, 4, 4, 3];

    /// <summary>The ID of the player who makes the first move.</summary>
    public string StartingPlayerId { get; init; } = Me;
    public MatchMetadata Metadata { get; init; } = new PvEMatchMetadata { OpponentName = "Pia" };
    public IVarnoloCoreService Core => Get<IBoardGameService>().VarnoloCoreService!;
    public BoardSkin Skin => Host.Stage.Scenes.FindFirst<BoardSkin>(onlyActive: false)!;
    public string? SelectedBoost => Get<IBoardGameService>().SelectedBoost;
    public BoardStateData Board =>
        Core.LastGameMatchData.TryGetLastBoardState(out var board) ? board : throw new InvalidOperationException("There is no board");
    public string MoveListenerType => MoveType.All;
    public bool IsBusy => false;

    public bool IsMyTurn => Core.LastGameMatchData is { } match
        && !match.IsMatchCompleted()
        && match.TryGetLastTurn(out var turn)
        && turn.TurnPlayerId == match.MatchParameters.PlayerId;

    private static IServiceRegistry BoardServices => ServicesConfigurationProvider.Instance.GetSceneScopedServicesConfiguration(BoardScene.BuildIndex).Registry;

    public void OnMove(ProcessedMove processedMove) => ShownMoves.Add(processedMove);

    public T Get<T>() where T : class => RunningGame.Get<T>();

    /// <param name="playerBoosts">How many of each boost the player has, or −1 for a match without boosts.</param>
    public void Start(int playerBoosts, int opponentBoosts, int rounds = 1, int target = 30, params IMatchModifier[] modifiers)
    {
        Assert.True(Get<IBoardGameService>().StartMatch(new MatchParameters
        {
            PlayerId = Me,
            OpponentId = Bot,
            StartingPlayerId = StartingPlayerId,
            GameMode = GameModeType.PvE,
            BoardSkin = BoardLook.Wood.Id,
            PlayerStoneSkin = StoneSet.Glass.Id,
            OpponentStoneSkin = StoneSet.Glass.Id,
            PlayerMatchInventory = CreateInventory(playerBoosts),
            OpponentMatchInventory = CreateInventory(opponentBoosts),
            Metadata = Metadata,
            DrawAddStonesLayout = new ClassicBoardLayout(1),
            RoundParameters = [.. Enumerable.Range(0, rounds).Select(_ => new RoundParameters
            {
                BoardLayout = new CustomBoardLayout(Layout),
                TargetScore = target,
                RoundModifiers = [new()
                {
                    Name = RoundModifierType.AI,
                    ModifierConfig = new AIConfig { SearchDepthOverride = 1, MoveFilterConfigs = [new RandomConfig()] },
                }],
            })],
            MatchModifiers = [new BoostModifier(), new CaptureModifier(), new ExtraMoveModifier(), .. modifiers],
        }));
        Settle();
    }

    /// <summary>Gives the player a number of items.</summary>
    public void GiveItems(string ware, int count) =>
        Get<CharacterManager>().Player.AddMultiWare(Get<IResourceLoadTask<AssetRepository>>().Resource!.GetStageasset<Ware>(ware)!.OfAmount(count));

    public BoostTouchable Button(string boost, bool isOpponents = false) =>
        Host.Stage.Scenes.All.SelectMany(static scene => scene.Roots)
            .SelectMany(static root => root.AllBelow<BoostTouchable>(onlyActive: false))
            .First(button => button.Kind.Id == boost && button.IsOpponentBoost == isOpponents);

    public void Tap(string boost) => Host.Tap(Button(boost).Node);

    public void Tap(int slot) => Host.Tap(Skin.GetSlotAgent(slot).Node);

    public T Popup<T>() where T : View => Host.Stage.Scenes.FindFirst<T>()!;

    /// <summary>Waits until the popup is open and accepts taps, even those on prices.</summary>
    public void AwaitPopup<T>(PopupMenu popup) where T : View
    {
        Await(() => Get<UIService>().CurrentPopup == popup && Popup<T>() is { IsShowing: true, IgnoresInput: false });
        Host.Run(.6f);
    }

    /// <summary>Taps the first button of the given type in a popup.</summary>
    public void Tap<TPopup, TButton>() where TPopup : View where TButton : Stagelet => Host.Tap(Popup<TPopup>().Node.GetBelow<TButton>()!.Node);

    /// <summary>Waits until all moves have been shown and it's the player's turn, or the match is over.</summary>
    public void Settle()
    {
        var idleFrames = 0;
        Await(() => (idleFrames = !Core.AreListenersBusy() && (IsMyTurn || Core.LastGameMatchData!.IsMatchCompleted()) ? idleFrames + 1 : 0) > 20);
    }

    public void Await(Func<bool> condition) => Host.Await(condition);

    /// <summary>Saves and closes the game, and starts it again.</summary>
    public MatchScreen Restart()
    {
        Host.Run(Get<IGameStateService>().SaveImmediate);
        Host.Dispose();
        return new(_folder);
    }

    public void Dispose()
    {
        GameOptions.Current = new();
        Host.Dispose();
        TestFolder.Delete(_folder);
    }

    private static MatchInventory? CreateInventory(int count) => count < 0 ? null : new()
    {
        Items =
        [
            .. BoostKind.All.Select(kind => new MatchInventoryItem { Id = kind.Id, Count = kind.IsPerk ? Math.Min(1, count) : count }),
            new() { Id = BoostType.KeepPlayingToken, Count = 3 },
        ],
    };
}
