using Varnolo.Core.Services;

namespace Varnolo.Config;

/// <summary>Gives plain records access to a service, since services aren't injected into them.</summary>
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
