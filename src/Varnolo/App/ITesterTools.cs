using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.App;

/// <summary>The game's one door for what only testers' builds have.</summary>
public interface ITesterTools
{
    /// <summary>Services beside those of the menus.</summary>
    void RegisterMain(IServiceRegistry services);

    /// <summary>Stands above all scenes, whatever becomes of them.</summary>
    Stagenode BuildOverlay();

    /// <summary>The player's data have been loaded; the first screen waits for the answer.</summary>
    Task PrepareGame();
}
