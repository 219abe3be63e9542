/*
 * Runs one match on the real board scene and gives tests a player's means of control: tapping
 * slots and emitting signals. It registers itself as a move listener and collects the moves in
 * Shown. Board reads the engine's state and ShownStones reads the display, so a test can compare
 * the two, usually after Settle. Dispose it at the end of the test, since it owns the host and a
 * temporary folder.
 */
using Gallery;
using Stagix;
using Varnolo.Boards;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;

namespace Varnolo.Tests.Boards;

/// <summary>The real board in a headless window, with two players on one machine.</summary>
sealed class BoardTable : IMoveListener, IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;

    public BoardTable(MatchParameters parameters)
    {
        Host = new(540, 960, _folder);
        Host.Stage.Scenes.Show("Match", LoneMatch.Build(parameters));
        // The scene's services are fetched only once the board is there. Moves processed before
        // the registration below do not reach Shown.
        Host.Await(() => Host.Stage.Scenes.FindFirst<BoardSkin>() != null);
        Services = ServicesConfigurationProvider.Instance.GetSceneScopedServicesConfiguration(BoardScene.BuildIndex).Registry;
        Core.RegisterMoveListener(this);
    }

    public HeadlessHost Host { get; }
    public IServiceRegistry Services { get; }
    public IVarnoloCoreService Core => Services.GetService<IVarnoloCoreService>()!;
    /// <summary>
    /// Includes inactive nodes, so that the slots can still be read and tapped after a test has
    /// hidden the board.
    /// </summary>
    public BoardSkin Skin => Host.Stage.Scenes.FindFirst<BoardSkin>(onlyActive: false)!;
    public List<ProcessedMove> Shown { get; } = [];

    public string MoveListenerType => MoveType.All;
    /// <summary>
    /// Settle waits until no listener is busy. This one only records, so it must not hold up the
    /// wait.
    /// </summary>
    public bool IsBusy => false;
    public void OnMove(ProcessedMove processedMove) => Shown.Add(processedMove);

    /// <summary>
    /// Read anew on each access, so it follows the match. It throws while no match has produced a
    /// board.
    /// </summary>
    public BoardStateData Board =>
        Core.LastGameMatchData.TryGetLastBoardState(out var board) ? board : throw new InvalidOperationException("There is no board");

    /// <summary>
    /// Counted from the slots on screen and not from the engine, in slot order.
    /// </summary>
    public int[] ShownStones => [.. Skin.Slots.Select(slot => slot.GetAllStoneIds().Count)];

    public void Emit<T>(T signal) where T : Signal => Services.GetService<ISignalService>()!.Emit(signal);

    public void Tap(int slot) => Host.Tap(Skin.GetSlotAgent(slot).Node);

    /// <summary>Runs until all moves have been shown.</summary>
    public void Settle()
    {
        // Counts checks in a row without a busy listener. A busy one sets it back to 0, so a short
        // pause between two moves does not end the wait: it takes 13 quiet checks.
        var idleFrames = 0;
        Host.RunUntil(() => (idleFrames = Core.AreListenersBusy() ? 0 : idleFrames + 1) > 12, withinSeconds: 60);
    }

    public void Dispose()
    {
        // The host goes first, because it was given the folder to work in.
        Host.Dispose();
        TestFolder.Delete(_folder);
    }
}
