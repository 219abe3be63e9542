/*
 * Gives callers a second name for disconnecting a save screen from the cloud, returning the same
 * task.
 */
namespace Varnolo.Debug.Saves;

internal static class DebugScreenSaveExtensions
{
    extension(DebugScreenSave screen)
    {
        /// <summary>Another name of <see cref="DebugScreenSave.DisconnectFromCloud"/>.</summary>
        public Task ClearFirestoreCache() => screen.DisconnectFromCloud();
    }
}
