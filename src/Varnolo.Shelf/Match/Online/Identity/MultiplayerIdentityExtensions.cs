/*
 * Attaches listener lists to an identity from outside, in tables keyed by the instance. The add
 * and remove members edit these lists, and the trigger members call whoever is listed at that
 * moment. AdoptIdentity copies an existing record into the identity and doesn't call either
 * trigger itself.
 */
using System.Runtime.CompilerServices;

namespace Varnolo.Match.Online.Identity;

/// <summary>For services that change usernames. The game itself notifies the <see cref="IdentityUpdatedListener"/>.</summary>
internal interface UsernameUpdatedListener
{
    void OnUsernameUpdated();
}

/// <summary>Notified when the cloud has checked whether a username is available.</summary>
internal interface UsernameAvailableListener
{
    void OnUsernameAvailable(string username);
    void OnUsernameTaken(string username);
}

/// <summary>Members of <see cref="MultiplayerIdentity"/> that the game doesn't use.</summary>
internal static class MultiplayerIdentityExtensions
{
    /// <summary>
    /// The keys are weak, so an entry here doesn't keep its identity alive. While the identity
    /// lives, its list holds the listeners until they are removed.
    /// </summary>
    private static readonly ConditionalWeakTable<MultiplayerIdentity, List<UsernameUpdatedListener>> UsernameListeners = [];
    private static readonly ConditionalWeakTable<MultiplayerIdentity, List<UsernameAvailableListener>> AvailableListeners = [];

    extension(MultiplayerIdentity identity)
    {
        public void AddUsernameUpdatedListener(UsernameUpdatedListener listener) => Add(UsernameListeners.GetOrCreateValue(identity), listener);
        public void AddUsernameAvailableListener(UsernameAvailableListener listener) => Add(AvailableListeners.GetOrCreateValue(identity), listener);
        public void RemoveUsernameUpdatedListener(UsernameUpdatedListener listener) => UsernameListeners.GetOrCreateValue(identity).Remove(listener);
        public void RemoveUsernameAvailableListener(UsernameAvailableListener listener) => AvailableListeners.GetOrCreateValue(identity).Remove(listener);

        public void TriggerUsernameUpdatedListeners()
        {
            // Loops over a copy, because a listener that adds or removes listeners during its call
            // would otherwise make the loop throw. One removed meanwhile is still called this
            // time.
            foreach (var listener in UsernameListeners.GetOrCreateValue(identity).ToArray()) listener.OnUsernameUpdated();
        }

        public void TriggerUsernameAvailableListeners(string username, bool isAvailable)
        {
            foreach (var listener in AvailableListeners.GetOrCreateValue(identity).ToArray())
            {
                if (isAvailable) listener.OnUsernameAvailable(username);
                else listener.OnUsernameTaken(username);
            }
        }

        /// <summary>Uses a record that already exists instead of building one.</summary>
        public void AdoptIdentity(DuelPlayer self)
        {
            identity.Self = self;
            identity.Username = self.username;
            identity.Rank = self.Rank;
            // Comes last, so that it runs with the new record, name and rank in place.
            identity.UpdateIdentity();
        }
    }

    private static void Add<T>(List<T> listeners, T listener)
    {
        // Adding a listener twice still gives one call per trigger, and one removal is enough.
        if (!listeners.Contains(listener)) listeners.Add(listener);
    }
}
