namespace Varnolo.Online.Kinnet;

/// <summary>More ways to prepare houses, and to find out which of them a user belongs to.</summary>
internal static class CommunityHouses
{
    extension(Community community)
    {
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

        /// <summary>Whether the player is a member of the house, and can read its internal data.</summary>
        public bool IsInternalHouse(string? houseId) => community.IsMember(houseId);
    }
}
