namespace Varnolo.Online.Kinnet;

/// <summary>Members of <see cref="House"/> that the game doesn't use.</summary>
internal static partial class HouseExtensions
{
    extension(House source)
    {
        /// <summary>The number of members when a player last joined. It doesn't change when a member leaves.</summary>
        public int UserCount => source.userCount;

        /// <summary>Returns a new house, which isn't stored yet.</summary>
        public static T Prepare<T>() where T : House, new()
        {
            var house = new T();
            house.Prepare();
            return house;
        }

        /// <inheritdoc cref="Prepare{T}()"/>
        public static T Prepare<T>(string id) where T : House, new()
        {
            var house = new T { Id = id };
            house.Prepare();
            return house;
        }
    }

    extension(ExtendedHouse house)
    {
        public House? ExternalObject { get => house.PublicHouse; set => house.PublicHouse = value; }

        public IEnumerable<House.UserData> UsersObject { get => house.Members; set => house.Members = value; }
    }
}
