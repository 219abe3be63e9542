using Varnolo.Core.Services;

namespace Varnolo.Config;

/// <summary>
/// Makes one service available everywhere, for code that services can't be injected into, such as plain records. Each service has its own subclass, so that
/// <see cref="Singleton{T}.Instance"/> finds it.
/// </summary>
public abstract class GlobalServiceWorkaround<TService, TSelf> : Singleton<TSelf> where TService : class where TSelf : class
{
    /// <summary>Null until the application's services have been created.</summary>
    public TService? Service { get; private set; }

    public void SetReference(IServiceRegistry services) => Service = services.GetService<TService>();
}

public sealed class GlobalAssetRepositoryWorkaround : GlobalServiceWorkaround<IResourceLoadTask<AssetRepository>, GlobalAssetRepositoryWorkaround>
{
    private GlobalAssetRepositoryWorkaround() { }
}

public sealed class GlobalSpriteRepositoryWorkaround : GlobalServiceWorkaround<IResourceLoadTask<SpriteRepository>, GlobalSpriteRepositoryWorkaround>
{
    private GlobalSpriteRepositoryWorkaround() { }
}
