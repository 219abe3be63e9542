namespace Varnolo.Online.Kinnet;

/// <summary>Passes a community on as part of a configuration.</summary>
public sealed record Configuration(Community Community);

/// <summary>More members that concern the community itself and its users.</summary>
internal static class CommunityUsers
{
    extension(Community community)
    {
        public Configuration Configuration => new(community);

        /// <summary>Allows requests, without waiting for the player's own user.</summary>
        public void CompleteInitialize() => community.GoLive();

        /// <summary>Returns a user without any data, for the caller to fill in.</summary>
        public T PrepareExtendedUser<T>() where T : ExtendedUser, new() => new();

        /// <summary>Changes the player's own record atomically.</summary>
        public void UpdateExtendedUser<T>(T user, TryChange<T> tryChange) where T : ExtendedUser, new() =>
            community.Syncer.UpdateExtendedUser(user, tryChange)
                .Then(() => community.SetSelf(user))
                .Catch(_ => community.ReportFail(new Fail.UserUpdate<T>(user)));

        /// <summary>Reads the public data of any user, and passes it to the listeners.</summary>
        public void GetUser<T>(string userId) where T : User, new() =>
            community.Syncer.GetUser<T>(userId)
                .Then(user => NotifyUserRetrieved<T>(community, user))
                .Catch(_ => community.ReportFail(new Fail.UserRetrieve<T>(userId)));
    }

    private static void NotifyUserRetrieved<T>(Community community, T? user) where T : User, new() =>
        community.UserRetreivedListeners.Notify<Community.UserRetreivedListener<T>>(listener => listener.OnUserRetreived(user));
}
