using Varnolo.Online.Cloud;
using Varnolo.Online.Promises;

namespace Varnolo.Online.Kinnet;

/// <summary>
/// More operations of <see cref="Syncer"/> that load the community or concern users. They return promises instead of tasks. An "internal user" is the player's
/// own user.
/// </summary>
internal static class SyncerUsers
{
    extension(Syncer syncer)
    {
        /// <summary>Whether the player already has a user in the community.</summary>
        public bool HasInternalUser => syncer.StoredSelf != null;

        public void AddInitializeListener(Syncer.InitializeListener listener) => syncer.InitializeListeners.AddOnce(listener);

        public void RemoveInitializeListener(Syncer.InitializeListener listener) => syncer.InitializeListeners.Remove(listener);

        public void TriggerInitializeListeners() => syncer.InitializeListeners.Notify(static listener => listener.OnInitialize());

        /// <summary>Loads the community. The promise is never fulfilled if this version of the game isn't supported.</summary>
        public Promise OnInitialize()
        {
            var promise = new Promise();
            syncer.Load()
                .Then(isSupported =>
                {
                    if (isSupported) promise.Call();
                })
                .CatchAndPass(promise);
            return promise;
        }

        public T? GetInternalUser<T>() where T : ExtendedUser, new() => syncer.GetSelf<T>();

        /// <param name="parts">The parts to write, for example <c>User.PublicData</c>. If empty, all of them.</param>
        public Promise UpdateInternalUser(ExtendedUser user, params IReadOnlyCollection<string> parts)
        {
            var selectedParts = parts.Contains(User.All) ? RecordParts.All : PartNames.Parse(parts);
            return syncer.WriteSelf(user, selectedParts).ToPromise();
        }

        /// <summary>Changes the stored user atomically, and then copies the result into <paramref name="user"/>.</summary>
        public Promise UpdateExtendedUser<T>(T user, TryChange<T> tryChange) where T : ExtendedUser, new() => ChangeUser(syncer, user, tryChange).ToPromise();

        /// <summary>Reads the public data of any user. The value is null if the user doesn't exist.</summary>
        public Promise<T?> GetUser<T>(string userId) where T : User, new() => ReadUser<T>(syncer, userId).ToPromise();
    }

    private static async Task ChangeUser<T>(Syncer syncer, T user, TryChange<T> tryChange) where T : ExtendedUser, new()
    {
        var change = await Syncer.Change(syncer.Nodes.Users.Child(user.Id!), map =>
        {
            var storedUser = syncer.Mapper.MakeExtendedUser<T>(user.Id!, map)!;
            return tryChange(storedUser) ? new TreeChange(syncer.Mapper.SerializeExtendedUser(storedUser)) : null;
        });
        if (change.Outcome == Syncer.ChangeOutcome.Unchanged) throw new PromiseException("The user was not changed");
        syncer.StoredSelf = change.Outcome == Syncer.ChangeOutcome.Changed ? new(change.Map) : null;
        syncer.Mapper.ApplyExtendedUser(user, change.Map);
    }

    private static async Task<T?> ReadUser<T>(Syncer syncer, string userId) where T : User, new()
    {
        var user = await Syncer.Read(syncer.Nodes.Users.Child(userId));
        return user.Value == null ? null : syncer.Mapper.MakeUser<T>(userId, RecordMapper.AsMap(user.Value));
    }
}
