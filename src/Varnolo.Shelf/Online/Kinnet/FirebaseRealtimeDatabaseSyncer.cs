/*
 * Extends the syncer with a fixed list of handlers, and picks one of them by the runtime type of
 * the finder options.
 */
using Varnolo.Online.Cloud;

namespace Varnolo.Online.Kinnet;

/// <summary>The syncer with its handlers.</summary>
internal sealed class FirebaseRealtimeDatabaseSyncer(ICloud cloud, string version) : Syncer(cloud, version)
{
    private readonly HouseFinderOptionsHandler[] _handlers = [new AnyHouseHandler(), new HighestValueHandler()];

    /// <summary>
    /// Takes the first handler in array order that accepts the options, and throws if none does.
    /// </summary>
    public HouseFinderOptionsHandler GetHandler(HouseFinder.Options options) => Array.Find(_handlers, handler => handler.CanHandle(options))
        ?? throw new InvalidOperationException($"No handler found for house option type {options.GetType()}");

    private sealed class AnyHouseHandler : HouseFinderOptionsHandler<HouseFinder.Options.AnyHouse>;

    private sealed class HighestValueHandler : HouseFinderOptionsHandler<HouseFinder.Options.HighestValue>;
}
