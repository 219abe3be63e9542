using Varnolo.Core.Services;

namespace Varnolo.Config;

/// <summary>The way to one service for plain records, which nobody hands any.</summary>
public abstract class GlobalServiceWorkaround<TService, TSelf> : Singleton<TSelf> where TService : class where TSelf : class
{
    /// <summary>Null before the services of the application stand.</summary>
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
