using Varnolo.Online.Promises;

namespace Varnolo.Online.Kinnet;

internal static class HouseFinderExtensions
{
    extension(HouseFinder.Options options)
    {
        /// <summary>Finds a house without joining it, and without notifying the finder's listeners.</summary>
        /// <param name="attempts">Not used.</param>
        public Promise<T> FindHouse<T>(HouseFinder finder, int attempts = 0) where T : House, new() =>
            finder.Community.Syncer.FindHouse<T>(options).ToPromise();
    }
}
