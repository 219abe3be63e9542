using Varnolo.Core.Services;
using Varnolo.Online.Cloud;
using Varnolo.Online.Kinnet;
using Varnolo.Players;
using Varnolo.Settings;

namespace Varnolo.Match.Online;

/// <summary>
/// Manages the community and the player's own record in it. It doesn't contact the cloud until the community is first used.
/// </summary>
public sealed class SocialManager
    : Manager<SocialManager>, Community.InitializedListener, Community.SelfListener<ExtendedOnlinePlayer>, Community.FailListener<Fail.UserUpdate<ExtendedOnlinePlayer>>
{
    private readonly ListenerList<InitializeListener> _initializeListeners = new(nameof(SocialManager));
    private readonly Community _community = new();
    private ICloud _cloud = null!;
    private CharacterManager _characters = null!;

    /// <summary>Whether the community has been told to connect to the cloud. It may be connected by now.</summary>
    private bool _isConnecting;

    /// <summary>Notified when the community has been loaded and <see cref="Self"/> is available.</summary>
    public interface InitializeListener
    {
        void OnInitialize();
    }

    /// <summary>The community, which connects to the cloud when it's first used.</summary>
    public Community Community
    {
        get
        {
            ConnectOnFirstUse();
            return _community;
        }
    }

    /// <summary>The player's own record, or null until the community has been initialised.</summary>
    public ExtendedOnlinePlayer? Self { get; set; }

    /// <summary>Whether the player is probably about to be online, because they were in an earlier session.</summary>
    public bool ShouldWaitForMultiplayer => _characters.Player is { LastSessionPlayFabPlayerId.Length: > 0 };

    /// <summary>Only makes this manager available. The community connects when it's first used.</summary>
    public override void Initialize() => Instance = this;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        _cloud = dependencyResolver.GetDependency<ICloud>();
        _characters = dependencyResolver.GetDependency<CharacterManager>();
    }

    /// <summary>Also connects the community to the cloud if nothing has used it yet.</summary>
    public void AddInitializeListener(InitializeListener listener)
    {
        _initializeListeners.AddOnce(listener);
        ConnectOnFirstUse();
    }

    public void RemoveInitializeListener(InitializeListener listener) => _initializeListeners.Remove(listener);

    /// <summary>Called by the community when it has been loaded. Informs this manager's own listeners.</summary>
    void Community.InitializedListener.OnInitialized()
    {
        Self = _community.GetSelf<ExtendedOnlinePlayer>();
        _initializeListeners.Notify(static listener => listener.OnInitialize());
    }

    void Community.SelfListener<ExtendedOnlinePlayer>.OnSelfUpdated(ExtendedOnlinePlayer user) => Self = user;

    // Nothing to do, because the next change writes the whole record again.
    void Community.FailListener<Fail.UserUpdate<ExtendedOnlinePlayer>>.OnFail(Fail.UserUpdate<ExtendedOnlinePlayer> fail) { }

    private void ConnectOnFirstUse()
    {
        if (_isConnecting) return;
        _isConnecting = true;
        var syncer = new Syncer(_cloud, BuildInfo.ApplicationVersion);
        var newcomer = new ExtendedOnlinePlayer();
        newcomer.External.name = $"Player#{System.Random.Shared.Next(1000, 10000)}";
        _community.Setup(syncer, newcomer);
        _community.AddListener(this);
        syncer.Initialize();
    }
}
