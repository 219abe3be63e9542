using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.App;

/// <summary>The game's only interface to the features of testers' builds.</summary>
public interface ITesterTools
{
    /// <summary>Registers additional services that live as long as the menus.</summary>
    void RegisterMain(IServiceRegistry services);

    /// <summary>Builds a node that stays above all scenes, whichever are loaded.</summary>
    Stagenode BuildOverlay();

    /// <summary>Called when the player's data has been loaded. The first screen waits for the returned task.</summary>
    Task PrepareGame();
}
