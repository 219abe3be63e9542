namespace Varnolo.Online.Kinnet;

/// <summary>
/// More ways to create, read and change houses, which are groups of players. A <see cref="House"/> has the data that everybody can read, and an
/// <see cref="ExtendedHouse"/> also has the internal data for its members. "Retreive" in names means "retrieve".
/// </summary>
internal static class CommunityHouses
{
    private static string? _context;

    extension(Community)
    {
        /// <summary>
        /// Tells listeners why a house was updated: the text that the caller passed to <c>UpdateHouse</c>. Null while no listeners are being notified.
        /// </summary>
        public static string? Context => _context;

        public static bool IsContext(string? context) => _context == context;

        /// <summary>Sets the context, and returns the previous one so that the caller can restore it. Only <c>UpdateHouse</c> needs this.</summary>
        public static string? SwitchContext(string? context)
        {
            var previous = _context;
            _context = context;
            return previous;
        }
    }

    extension(Community community)
    {
        /// <summary>Returns a new house, which isn't stored until <see cref="Community.CreateHouse"/> is called.</summary>
        public T PrepareHouse<T>(params IEnumerable<House.UserData> members) where T : ExtendedHouse, new()
        {
            var house = House.Prepare<T>();
            house.UsersObject = [.. house.UsersObject, .. members];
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
        public bool HasExtendedHouses<T>(ExtendedUser? user = null) where T : ExtendedHouse, new() => community.FindReferences<T>(user).Count > 0;

        /// <summary>Whether the player is a member of the house, and can read its internal data.</summary>
        public bool IsInternalHouse(string? houseId) => community.IsMember(houseId);

        /// <summary>Reads the public data of any house, and passes it to the listeners.</summary>
        public void RetreiveHouse<T>(string houseId) where T : House, new() => community.Syncer.GetHouse<T>(houseId)
            .Then(community.NotifyHouseRetrieved)
            .Catch(_ => community.ReportFail(new Fail.HouseRetrieve<T>(houseId)));

        /// <summary>Reads the public and internal data of a house into the given object, and passes that to the listeners.</summary>
        public void RetreiveExtendedHouse<T>(T house) where T : ExtendedHouse => community.Syncer.RetreiveInternalHouseUnto(house)
            .Then(() =>
            {
                community.NotifyHouseRetrieved(house);
                community.RunRules(house, House.Rule.Trigger.GetHouse);
            })
            .Catch(_ => community.ReportFail(new Fail.HouseRetrieve<T>(house.Id)));

        /// <summary>Reads all houses that the player belongs to, whatever their type.</summary>
        public void RetreiveUserExtendedHouses<T>() where T : ExtendedHouse, new() =>
            community.RetreiveExtendedHouses<T>(community.Self!.Houses.Select(static house => house.Id!));

        /// <summary>Changes the current data of a house atomically. The player doesn't have to be a member.</summary>
        /// <param name="context">The value of <c>Context</c> while the listeners for this update are notified.</param>
        public void UpdateHouse<T>(T house, TryChange<T> tryChange, string? context = null) where T : ExtendedHouse, new() =>
            community.Syncer.UpdateHouse(house, tryChange)
                .Then(() =>
                {
                    NotifyWithContext(community, house, context);
                    community.RunRules(house, House.Rule.Trigger.DataChange);
                })
                .Catch(_ => community.ReportFail(new Fail.HouseUpdate<T>(house, tryChange)));
    }

    /// <summary>Tells the listeners that a house was updated. Meanwhile, they can read the reason from <c>Context</c>.</summary>
    private static void NotifyWithContext<T>(Community community, T house, string? context)
    {
        var previousContext = Community.SwitchContext(context);
        community.NotifyHouseUpdated(house);
        Community.SwitchContext(previousContext);
    }
}
