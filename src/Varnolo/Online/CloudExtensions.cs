using Varnolo.Online.Cloud;

namespace Varnolo.Online;

internal static class CloudExtensions
{
    extension(ICloud cloud)
    {
        /// <summary>Whether this is a friend's server, which is only for playing with others. The player's saves are in their own cloud then.</summary>
        public bool IsFriendsServer => cloud.OwnCloud != cloud;
    }
}
