namespace Varnolo.Online.Kinnet;

/// <summary>Members of <see cref="House"/> that the game doesn't use.</summary>
internal static class HouseExtensions
{
    extension(House source)
    {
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
}
