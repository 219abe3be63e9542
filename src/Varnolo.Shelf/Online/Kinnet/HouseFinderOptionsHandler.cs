/*
 * Turns finder options into the promise of a house, with one handler for each supported option
 * type. GetHandler finds a handler whose CanHandle accepts the options, and the same options then
 * go to its Handle. The generic base class does the type test and the cast, so a concrete handler
 * only has to name its option type.
 */
using Varnolo.Online.Cloud;
using Varnolo.Online.Promises;

namespace Varnolo.Online.Kinnet;

/// <summary>
/// Finds houses for one type of <see cref="HouseFinder.Options"/>. The game needs no handlers, because the options choose a house themselves.
/// </summary>
internal abstract class HouseFinderOptionsHandler
{
    public abstract bool CanHandle(HouseFinder.Options options);

    public abstract Promise<T> Handle<T>(HouseFinder.Options options, Syncer syncer) where T : House, new();
}

internal abstract class HouseFinderOptionsHandler<TOptions> : HouseFinderOptionsHandler where TOptions : HouseFinder.Options
{
    public sealed override bool CanHandle(HouseFinder.Options options) => options is TOptions;

    /// <summary>
    /// The cast throws for options of another type, so call this only after CanHandle returned true
    /// for the same options.
    /// </summary>
    public sealed override Promise<T> Handle<T>(HouseFinder.Options options, Syncer syncer) => OnHandle<T>((TOptions)options, syncer);

    /// <summary>
    /// Override this to search differently for one option type.
    /// </summary>
    protected virtual Promise<T> OnHandle<T>(TOptions options, Syncer syncer) where T : House, new() => syncer.FindHouse<T>(options).ToPromise();
}

/// <summary>The syncer with its handlers.</summary>
internal sealed class FirebaseRealtimeDatabaseSyncer(ICloud cloud, string version) : Syncer(cloud, version)
{
    private readonly HouseFinderOptionsHandler[] _handlers = [new AnyHouseHandler(), new HighestValueHandler()];

    public HouseFinderOptionsHandler GetHandler(HouseFinder.Options options) => Array.Find(_handlers, handler => handler.CanHandle(options))
        ?? throw new InvalidOperationException($"No handler found for house option type {options.GetType()}");

    private sealed class AnyHouseHandler : HouseFinderOptionsHandler<HouseFinder.Options.AnyHouse>;

    private sealed class HighestValueHandler : HouseFinderOptionsHandler<HouseFinder.Options.HighestValue>;
}
