using Stagix;
using Varnolo.Core.Services;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.Match.Session.Games;

/// <summary>Holds the game modes of the older board and the page that shows them.</summary>
public sealed partial class GameModeSet : StageletServiceReceiver
{
    [Injected] private partial GameModeManager GameModeManager { get; }

    public required Book GameModeBook { get; init; }
    public required Page GameModePage { get; init; }

    public IReadOnlyList<GameMode> GameModes { get; private set; } = [];

    public T? GetGameMode<T>() where T : GameMode => GameModes.OfType<T>().FirstOrDefault();

    /// <summary>Starts a game as soon as the page is open. Returns false if there is no such game mode.</summary>
    public bool LaunchGameMode<T>(GameParameters parameters) where T : GameMode
    {
        // A board can have several game modes of the same type. All of them become active, but only the last one starts the game.
        var candidates = GameModes.OfType<T>().ToList();
        if (candidates.Count == 0) return false;
        foreach (var candidate in candidates) candidate.Node.Active = true;
        var gameMode = candidates[^1];
        GameModeManager.CurrentGameMode = gameMode;
        // A page that is already open still shows the last game.
        if (GameModeBook.CurrentPage == GameModePage) gameMode.ResetAndStart(() => gameMode.StartNewGame(parameters));
        else GameModeBook.GoToPageAndWait(GameModePage).Then(() => gameMode.StartNewGame(parameters));
        return true;
    }

    // Don't wait until Start, because the first level may begin in the frame in which this component wakes up.
    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        GameModes = [.. Node.AllBelow<GameMode>(onlyActive: false)];
        GameModeManager.GameModeSet = this;
    }

    protected override void OnDestroy()
    {
        // Null if this component is destroyed before it has been used.
        if (GameModeManager?.GameModeSet == this) GameModeManager.GameModeSet = null;
    }
}
