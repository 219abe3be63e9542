using Varnolo.Core.Services;
using Varnolo.Online;

namespace Varnolo.Economy.Ads;

/// <summary>Connects to those who have adverts.</summary>
public sealed class MaxSdkInitializer() : OnlineStart(Id, "max_sdk_initialised", autoInitialize: true)
{
    public const string Id = "MaxSDK";

    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(10);

    private IAdNetwork _network = null!;
    private IPlayerIdProvider _playerIds = null!;

    public override async Task<bool> TryConnect() => await _network.Start(await _playerIds.Initialize()).WaitAsync(Patience);

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        base.ResolveDependencies(dependencyResolver);
        dependencyResolver.Inject(out _network);
        dependencyResolver.Inject(out _playerIds);
    }
}
