using Stagix;
using Varnolo.Core.Services;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.Match.Session.Games;

/// <summary>Starts games on the older board. The game has one game mode there, the duel.</summary>
public sealed partial class GameModeSet : StageletServiceReceiver
{
    [Injected] private partial GameModeManager GameModeManager { get; }

    public required Book GameModeBook { get; init; }
    public required Page GameModePage { get; init; }

    public IReadOnlyList<GameMode> GameModes { get; private set; } = [];

    /// <summary>Starts a game as soon as the page is open.</summary>
    public void Launch(GameMode gameMode, GameParameters parameters)
    {
        gameMode.Node.Active = true;
        GameModeManager.CurrentGameMode = gameMode;
        // A page that is already open still shows the last game.
        if (GameModeBook.CurrentPage == GameModePage) gameMode.ResetAndStart(() => gameMode.StartNewGame(parameters));
        else GameModeBook.GoToPageAndWait(GameModePage).Then(() => gameMode.StartNewGame(parameters));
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
