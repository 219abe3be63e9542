namespace Varnolo.Online.Kinnet;

/// <summary>
/// More ways to create, read and change houses, which are groups of players. A <see cref="House"/> has the data that everybody can read, and an
/// <see cref="ExtendedHouse"/> also has the internal data for its members.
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
        public bool HasExtendedHouses<T>(ExtendedUser? user = null) where T : ExtendedHouse, new() =>
            Community.FindReferences<T>(user ?? community.Self!).Count > 0;

        /// <summary>Whether the player is a member of the house, and can read its internal data.</summary>
        public bool IsInternalHouse(string? houseId) => community.IsMember(houseId);

        /// <summary>Replaces some parts of the stored data of a house that the player belongs to.</summary>
        /// <param name="parts">The parts to write, for example <c>House.PublicData</c>. If empty, all of them.</param>
        public void UpdateHouse<T>(T house, params IReadOnlyCollection<string> parts) where T : ExtendedHouse =>
            community.UpdateHouse(house, PartNames.Parse(parts), FindTrigger(parts));

        /// <summary>Changes the current data of a house atomically. The player doesn't have to be a member.</summary>
        /// <param name="context">The value of <c>Context</c> while the listeners for this update are notified.</param>
        public void UpdateHouse<T>(T house, TryChange<T> tryChange, string? context = null) where T : ExtendedHouse, new() =>
            community.Syncer.UpdateHouse(house, tryChange)
                .Then(() =>
                {
                    NotifyWithContext(community, house, context);
                    community.RunRule(house, House.Rule.Trigger.DataChange);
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
