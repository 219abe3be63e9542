/*
 * Registers, removes and notifies listeners through the lists that a user or house exposes.
 * Nothing here detects a change: after changing a record, the caller has to call the Trigger
 * method for that kind of change. Which methods are available depends on the static type of the
 * receiver, because each block extends a different type.
 */
namespace Varnolo.Online.Kinnet;

/// <summary>
/// Lets games notify listeners when they change a user or a house. The community itself only notifies the listeners in <see cref="Community"/>.
/// </summary>
internal static class RecordListeners
{
    extension(User user)
    {
        public void AddUpdateListener(User.UpdateListener listener) => user.UpdateListeners.AddOnce(listener);

        public void RemoveUpdateListener(User.UpdateListener listener) => user.UpdateListeners.Remove(listener);

        public void TriggerUpdateListeners() => user.UpdateListeners.Notify(static listener => listener.OnUpdate());
    }

    /// <summary>
    /// These listeners have their own list, so TriggerUpdateListeners doesn't reach them.
    /// </summary>
    extension<TUser>(ExtendedUser<TUser> user) where TUser : User, new()
    {
        public void AddInternalUpdateListener(ExtendedUser<TUser>.InternalUpdateListener listener) => user.InternalUpdateListeners.AddOnce(listener);

        public void RemoveInternalUpdateListener(ExtendedUser<TUser>.InternalUpdateListener listener) => user.InternalUpdateListeners.Remove(listener);

        public void TriggerInternalUpdateListeners() => user.InternalUpdateListeners.Notify(static listener => listener.OnInternalUpdate());
    }

    extension<THouse>(ExtendedHouse<THouse> house) where THouse : House, new()
    {
        public void AddUpdateListener(ExtendedHouse<THouse>.UpdateListener listener) => house.UpdateListeners.AddOnce(listener);

        public void RemoveUpdateListener(ExtendedHouse<THouse>.UpdateListener listener) => house.UpdateListeners.Remove(listener);

        public void TriggerUpdateListeners() => house.UpdateListeners.Notify(static listener => listener.OnUpdate());
    }

    /// <summary>
    /// Needs a receiver typed with its member data, because the listeners take a TUserData.
    /// </summary>
    extension<THouse, TUserData>(ExtendedHouse<THouse, TUserData> house) where THouse : House, new() where TUserData : House.UserData
    {
        public void AddUserDataListener(ExtendedHouse<THouse, TUserData>.UserDataListener listener) => house.UserDataListeners.AddOnce(listener);

        public void RemoveUserDataListener(ExtendedHouse<THouse, TUserData>.UserDataListener listener) => house.UserDataListeners.Remove(listener);

        // The member goes through Notify as an argument, so the lambda can be static and captures
        // nothing. Each listener receives that member and can tell whose data changed.
        public void TriggerUserDataListeners(TUserData userData) =>
            house.UserDataListeners.Notify(userData, static (listener, member) => listener.OnUserDataUpdate(member));
    }
}
