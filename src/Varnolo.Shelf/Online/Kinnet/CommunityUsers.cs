namespace Varnolo.Online.Kinnet;

/// <summary>More requests that concern users.</summary>
internal static class CommunityUsers
{
    extension(Community community)
    {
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
