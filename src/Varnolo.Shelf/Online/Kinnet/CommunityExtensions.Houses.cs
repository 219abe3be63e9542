namespace Varnolo.Online.Kinnet;

/// <summary>Members of <see cref="Community"/> that the game doesn't use.</summary>
internal static partial class CommunityExtensions
{
    extension(Community community)
    {
        /// <summary>Returns a new house, which isn't stored until <see cref="CreateHouse"/> is called.</summary>
        public T PrepareHouse<T>(params IEnumerable<House.UserData> members) where T : ExtendedHouse, new()
        {
            var house = House.Prepare<T>();
            house.UsersObject = [.. house.UsersObject, .. members];
            return house;
        }

        /// <summary>Like <see cref="PrepareHouse"/>, but with initial data from the cloud.</summary>
        /// <param name="configurationId">If null, uses the configuration for the house's type.</param>
        public T PrepareHouseFromConfiguration<T>(string? configurationId = null) where T : ExtendedHouse, new()
        {
            var house = House.Prepare<T>();
            if ((configurationId ?? house.Type) is { } id) community.Syncer.ApplyConfiguration(house, id);
            return house;
        }
    }
}
