using Varnolo.Core.Services;

namespace Varnolo.Config;

/// <summary>
/// Gives access to a service from code that services can't be injected into, such as plain records. The service is in the Instance of a subclass, for example
/// in <c>GlobalAssetRepositoryWorkaround.Instance.Service</c>.
/// </summary>
public abstract class GlobalServiceWorkaround<TService, TSelf> : Singleton<TSelf> where TService : class where TSelf : class
{
    /// <summary>Null until the application's services have been created.</summary>
    public TService? Service { get; private set; }

    public void SetReference(IServiceRegistry services) => Service = services.GetService<TService>();
}

/// <summary>Gives any code access to the game's shared content.</summary>
public sealed class GlobalAssetRepositoryWorkaround : GlobalServiceWorkaround<IResourceLoadTask<AssetRepository>, GlobalAssetRepositoryWorkaround>
{
    private GlobalAssetRepositoryWorkaround() { }
}

/// <summary>Gives any code access to the icons of prizes, products and offers.</summary>
public sealed class GlobalSpriteRepositoryWorkaround : GlobalServiceWorkaround<IResourceLoadTask<SpriteRepository>, GlobalSpriteRepositoryWorkaround>
{
    private GlobalSpriteRepositoryWorkaround() { }
}
