namespace Varnolo.Players.OlderSave;

internal static class OlderGameStateServiceExtensions
{
    /// <summary>Another name for <see cref="OlderGameStateService.State"/>.</summary>
    public static OlderGameState? GetCurrentGameState(this OlderGameStateService service) => service.State;

    /// <summary>Another name for <see cref="OlderGameStateService.ReplaceState"/>.</summary>
    public static void UpdateCachedValueAfterCloudRecovery(this OlderGameStateService service, OlderGameState state) => service.ReplaceState(state);
}
