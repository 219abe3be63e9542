namespace Varnolo.Match.Online.Identity;

/// <summary>Members of <see cref="MultiplayerManager"/> for services that sign in the player or check for updates. The game has neither.</summary>
internal static class MultiplayerManagerExtensions
{
    extension(MultiplayerManager manager)
    {
        /// <summary>Does nothing, because the status follows the connection.</summary>
        public void OnLogin() { }

        public void OnLoginFailed() => Log.Warning("[MultiplayerManager] Cannot reach Servers");

        public void OnUpdatedClientConfirmed() => manager.CompleteConnection();

        public void OnNotUpdatedClientConfirmed() => manager.MarkAsOutdated();

        public void OnIdentityConfirmed() => Log.Info($"Identity confirmed as {manager.Identity.Self?.username}");
    }
}
