using Varnolo.Core.Services;
using Varnolo.Online;

namespace Varnolo.Economy.Ads;

/// <summary>Connects to the adverts, which come from this machine; a real network would be another <see cref="IAdNetwork"/>.</summary>
public sealed partial class MaxSdkInitializer() : OnlineStart(Id, "max_sdk_initialised", autoInitialize: true)
{
    public const string Id = "MaxSDK";

    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(10);

    [Injected] private partial IAdNetwork Network { get; }
    [Injected] private partial IPlayerIdProvider PlayerIds { get; }

    public override async Task<bool> TryConnect() => await Network.Start(await PlayerIds.Initialize()).WaitAsync(Patience);
}
