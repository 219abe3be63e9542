using Varnolo.Online.Promises;

namespace Varnolo.Online.Kinnet;

/// <summary>Passes a community on as part of a configuration.</summary>
public sealed record Configuration(Community Community);

/// <summary>Members of <see cref="Community"/> that the game doesn't use.</summary>
internal static class CommunityExtensions
{
    private static string? _context;

    extension(Community community)
    {
        public Configuration Configuration => new(community);

        /// <summary>Returns a user without any data, for the caller to fill in.</summary>
        public T PrepareExtendedUser<T>() where T : ExtendedUser, new() => new();

        /// <summary>Changes the player's own record atomically.</summary>
        public void UpdateExtendedUser<T>(T user, TryChange<T> tryChange) where T : ExtendedUser, new() =>
            community.Syncer.ChangeUser(user, tryChange)
                .Then(() => community.SetSelf(user))
                .Catch(_ => community.ReportFail(new Fail.UserUpdate<T>(user)));

        /// <summary>Reads the public data of any user, and passes it to the listeners.</summary>
        public void GetUser<T>(string userId) where T : User, new() =>
            community.Syncer.ReadUser<T>(userId)
                .Then(user => NotifyUserRetrieved<T>(community, user))
                .Catch(_ => community.ReportFail(new Fail.UserRetrieve<T>(userId)));

        /// <summary>Returns a new house, which isn't stored until <see cref="Community.CreateHouse"/> is called.</summary>
        public T PrepareHouse<T>(params IEnumerable<House.UserData> members) where T : ExtendedHouse, new()
        {
            var house = House.Prepare<T>();
            house.Members = [.. house.Members, .. members];
            return house;
        }

        /// <summary>Like <c>PrepareHouse</c>, but with initial data from the cloud.</summary>
        /// <param name="configurationId">If null, uses the configuration for the house's type.</param>
        public T PrepareHouseFromConfiguration<T>(string? configurationId = null) where T : ExtendedHouse, new()
        {
            var house = House.Prepare<T>();
            var id = configurationId ?? house.Type;
            if (id != null) community.Syncer.ApplyConfiguration(house, id);
            return house;
        }

        /// <summary>Whether a user belongs to a house of this type.</summary>
        /// <param name="user">If null, the local player.</param>
        public bool HasExtendedHouses<T>(ExtendedUser? user = null) where T : ExtendedHouse, new() =>
            Community.FindReferences<T>(user ?? community.Self!).Count > 0;

        /// <summary>Reads the public data of any house, and passes it to the listeners.</summary>
        public void RetrievePublicHouse<T>(string houseId) where T : House, new() => community.Syncer.ReadPublicHouse<T>(houseId)
            .Then(community.NotifyHouseRetrieved)
            .Catch(_ => community.ReportFail(new Fail.HouseRetrieve<T>(houseId)));

        /// <summary>Reads all data of a house into the given object, and passes that to the listeners.</summary>
        public void ReloadHouse<T>(T house) where T : ExtendedHouse => community.Syncer.ReloadHouse(house)
            .Then(() =>
            {
                community.NotifyHouseRetrieved(house);
                community.RunRule(house, House.Rule.Trigger.GetHouse);
            })
            .Catch(_ => community.ReportFail(new Fail.HouseRetrieve<T>(house.Id)));

        /// <summary>Reads all houses that the player belongs to, whatever their type.</summary>
        public void RetrieveAllHouses<T>() where T : ExtendedHouse, new() =>
            community.RetrieveHouses<T>(community.Self!.Houses.Select(static house => house.Id!));

        /// <summary>Changes the current data of a house atomically. The player doesn't have to be a member.</summary>
        /// <param name="context">Why the house is updated. Listeners can read it in <c>Community.Context</c> while they are notified.</param>
        public void UpdateHouse<T>(T house, TryChange<T> tryChange, string? context = null) where T : ExtendedHouse, new()
        {
            community.Syncer.ChangeHouse(house, tryChange)
                .Then(() =>
                {
                    var previousContext = Community.SwitchContext(context);
                    community.NotifyHouseUpdated(house);
                    Community.SwitchContext(previousContext);
                    community.RunRule(house, House.Rule.Trigger.DataChange);
                })
                .Catch(_ => community.ReportFail(new Fail.HouseUpdate<T>(house, tryChange)));
        }

        /// <summary>Replaces some parts of the stored data of a house that the player belongs to.</summary>
        /// <param name="parts">The parts to write, for example <c>House.PublicData</c>. If empty, all of them.</param>
        public void UpdateHouse<T>(T house, params IReadOnlyCollection<string> parts) where T : ExtendedHouse =>
            community.UpdateHouse(house, PartNames.Parse(parts), FindTrigger(parts));
    }

    extension(Community)
    {
        public static string? Context => _context;

        public static bool IsContext(string? context) => _context == context;

        /// <summary>Sets the context, and returns the previous one so that the caller can restore it.</summary>
        public static string? SwitchContext(string? context)
        {
            var previous = _context;
            _context = context;
            return previous;
        }
    }

    private static void NotifyUserRetrieved<T>(Community community, T? user) where T : User, new() =>
        community.UserRetreivedListeners.Notify<Community.UserRetreivedListener<T>>(listener => listener.OnUserRetreived(user));

    /// <summary>Returns the trigger for a change of these parts. If both the internal and the public data change, only the internal data counts.</summary>
    /// <returns>Null if no rules depend on the parts.</returns>
    private static House.Rule.Trigger? FindTrigger(IReadOnlyCollection<string> parts)
    {
        if (parts.Count == 0) return House.Rule.Trigger.DataChange;
        if (parts.Contains(House.InternalData)) return House.Rule.Trigger.HouseDataChange;
        if (parts.Contains(House.PublicData)) return House.Rule.Trigger.ExternalDataChange;
        return null;
    }
}
