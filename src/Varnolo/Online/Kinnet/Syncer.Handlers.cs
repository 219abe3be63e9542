using Varnolo.Online.Promises;

namespace Varnolo.Online.Kinnet;

public partial class Syncer
{
    /// <summary>
    /// Finds houses for one type of <see cref="HouseFinder.Options"/>. The game needs no handlers, because the options choose a house themselves. The code that
    /// uses them is in Varnolo.Shelf, but these types must be here, because a class can't be spread over two assemblies.
    /// </summary>
    public abstract class HouseFinderOptionsHandler
    {
        public abstract bool CanHandle(HouseFinder.Options options);

        public abstract Promise<T> Handle<T>(HouseFinder.Options options, Syncer syncer) where T : House, new();
    }

    /// <inheritdoc cref="HouseFinderOptionsHandler"/>
    public abstract class HouseFinderOptionsHandler<TOptions> : HouseFinderOptionsHandler where TOptions : HouseFinder.Options
    {
        public sealed override bool CanHandle(HouseFinder.Options options) => options is TOptions;

        public sealed override Promise<T> Handle<T>(HouseFinder.Options options, Syncer syncer) => OnHandle<T>((TOptions)options, syncer);

        protected virtual Promise<T> OnHandle<T>(TOptions options, Syncer syncer) where T : House, new() => syncer.FindHouse<T>(options).ToPromise();
    }
}
