using Varnolo.Core.Services;
using Varnolo.Match.Engine;

namespace Varnolo.Tests.Match;

/// <summary>Replaces the stage's clock with one that the test controls.</summary>
sealed class FakeHooks() : BaseService(autoInitialize: false), IStagixHooksProvider
{
    public event Action<float>? OnUpdate;
    public event Action<float>? OnFixedUpdate { add { } remove { } }
    public event Action<float>? OnLateUpdate { add { } remove { } }
    public event Action<bool>? OnApplicationFocusChanged { add { } remove { } }
    public event Action<bool>? OnApplicationPaused { add { } remove { } }
    public event Action? OnApplicationQuitEvent { add { } remove { } }

    public bool HasListeners => OnUpdate != null;

    public void Tick(float seconds = 1 / 60f) => OnUpdate?.Invoke(seconds);

    protected override Task OnInitialize() => Task.CompletedTask;
}

/// <summary>
/// The match services without a board. The test can move for both players, and sees every move that was shown. Slots 0 to 5 and the store 6 belong to
/// <see cref="Me"/>, slots 7 to 12 and the store 13 to <see cref="Other"/>.
/// </summary>
sealed class MatchTable : IMoveSubmitter, IMoveListener
{
    public const string Me = "me", Other = "other";

    private const int FramesPerSecond = 60;

    public MatchTable(Action<ServiceRegistry>? registerMoreServices = null, ServiceRegistry? existingServices = null)
    {
        Registry.RegisterService<IMatchStateService>(State);
        Registry.RegisterService<IStagixHooksProvider>(Hooks);
        Registry.RegisterService<IVarnoloCoreService>(Core);
        registerMoreServices?.Invoke(Registry);
        Registry.ResolveServiceDependencies(existingServices);
        Core.Initialize().Wait();
        Core.RegisterMoveSubmitter(this);
        Core.RegisterMoveListener(this);
        State.OnMove += new StoneWatch(State).Check;
    }

    public ServiceRegistry Registry { get; } = new();
    public FakeHooks Hooks { get; } = new();
    public MatchStateService State { get; } = new();
    public VarnoloCoreService Core { get; } = new();
    public List<ProcessedMove> Shown { get; } = [];

    public string MoveListenerType => MoveType.All;
    public bool IsBusy { get; set; }
    public void OnMove(ProcessedMove processedMove) => Shown.Add(processedMove);
    public bool CanSubmitMove(Move move) => Core.CanSubmitMove(move, this);
    public bool TrySubmitMove(Move move, bool forceMove = false) => Core.TrySubmitMove(move, this, forceMove);

    public IEnumerable<string> ShownTypes => Shown.Select(move => move.MoveType);

    /// <summary>A match with four stones in each pit and no special rules. <see cref="Me"/> has the first turn.</summary>
    public static MatchParameters Parameters(int rounds = 1, int target = 25, params IMatchModifier[] modifiers) => new()
    {
        PlayerId = Me,
        OpponentId = Other,
        StartingPlayerId = Me,
        RoundParameters = [.. Enumerable.Range(0, rounds).Select(_ => new RoundParameters { BoardLayout = new ClassicBoardLayout(4), TargetScore = target })],
        MatchModifiers = [.. modifiers],
        DrawAddStonesLayout = new ClassicBoardLayout(1),
        PlayerMatchInventory = Inventory(),
        OpponentMatchInventory = Inventory(),
    };

    /// <summary>The same for a single round on another board.</summary>
    public static MatchParameters On(int[] board, int target, params IMatchModifier[] modifiers)
    {
        var parameters = Parameters(1, target, modifiers);
        parameters.RoundParameters[0].BoardLayout = new CustomBoardLayout(board);
        return parameters;
    }

    /// <summary>Boosts that cost one stone each, whatever they cost in the game.</summary>
    public static BoostModifier BoostsForAStone() => new() { BoostCosts = { [BoostType.Incinerate] = 1, [BoostType.BackOne] = 1, [BoostType.Swap] = 1 } };

    /// <summary>Limits the time of each turn. Extra moves and boosts add another second.</summary>
    public static TimedModeModifier TurnLimit(float seconds) => new(seconds, timeExtensionSeconds: 1);

    public static MatchInventory Inventory(int count = 2) => new()
    {
        Items = [.. new[] { BoostType.Incinerate, BoostType.BackOne, BoostType.Swap, BoostType.TakeOne, BoostType.KeepPlayingToken }
            .Select(id => new MatchInventoryItem { Id = id, Count = count })],
    };

    public static Move SowMove(string player, int slot) => new(MoveType.Sow, new SowMoveData { PlayerId = player, SlotIndex = slot });

    /// <summary>The response to the offer to continue after a lost round.</summary>
    public static Move KeepPlayingMove(bool keepPlaying, int target = 0, string player = Me) => new(MoveType.KeepPlaying, new KeepPlayingMoveData
    {
        PlayerId = player,
        KeepPlaying = keepPlaying,
        NewTargetScore = target,
        KeepPlayingTokenData = new() { InventoryType = BoostType.KeepPlayingToken, InventoryChangeAmount = -1 },
    });

    public Move BoostMove(string player, string boost, int target) =>
        new(MoveType.Boost, BoostMoves.Create(boost, player, target, State.CurrentMatchData!.MatchParameters));

    /// <summary>Runs enough frames to show everything and let the next player move.</summary>
    public MatchTable Settle(int frames = 40)
    {
        for (var i = 0; i < frames; i++) Hooks.Tick();
        return this;
    }

    public void Run(float seconds) => Settle((int)(seconds * FramesPerSecond));

    /// <summary>Runs the match until all listeners have seen it end.</summary>
    /// <param name="playFrame">Runs one frame and makes the players' moves.</param>
    public void PlayToTheEnd(string matchName, Action playFrame)
    {
        const int maxFrames = 60_000;
        for (var frame = 0; Hooks.HasListeners; frame++)
        {
            Assert.True(frame < maxFrames, $"{matchName} does not end");
            playFrame();
        }
        Assert.True(State.CurrentMatchData.IsMatchCompleted());
        Assert.Equal(MoveType.EndMatch, Shown[^1].MoveType);
    }

    public int[] Board => State.CurrentMatchData.TryGetLastBoardState(out var board) ? [.. board.Slots.Select(slot => slot.StoneCount)] : [];
}
