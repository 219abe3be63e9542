using Varnolo.Online.Promises;

namespace Varnolo.Online.Kinnet;

/// <summary>
/// Manages players and the groups they belong to, called houses. Requests don't return their results. Instead, all listeners for the result or the
/// failure are notified.
/// <para>
/// A <see cref="House"/> or <see cref="User"/> only has the public data. An <see cref="ExtendedHouse"/> also has the internal data that its members can read,
/// and an <see cref="ExtendedUser"/> the data that only the player themselves can read.
/// </para>
/// </summary>
public sealed partial class Community : Syncer.InitializeListener
{
    private Syncer? _syncer;
    private ExtendedUser? _newPlayer;

    /// <summary>Whether the player's own user has been loaded. Other requests are only possible after that.</summary>
    public bool IsLive { get; private set; }

    /// <summary>The player's own user. Null until they are written or <see cref="GetSelf"/> is called.</summary>
    public ExtendedUser? Self { get; private set; }

    public HouseFinder HouseFinder => field ??= new(this);

    public Syncer Syncer => _syncer ?? throw new InvalidOperationException("Community was built without a syncer");

    /// <summary>Goes live as soon as the syncer has loaded the community.</summary>
    /// <param name="defaultUser">The player's own user if they are new.</param>
    public void Setup(Syncer syncer, ExtendedUser defaultUser)
    {
        _syncer = syncer;
        _newPlayer = defaultUser;
        if (syncer.IsInitialized) Start();
        else syncer.InitializeListeners.AddOnce(this);
    }

    void Syncer.InitializeListener.OnInitialize() => Start();

    /// <summary>Returns the player's own user. Null if it isn't a <typeparamref name="T"/>.</summary>
    public T? GetSelf<T>() where T : ExtendedUser, new()
    {
        Self ??= Syncer.GetSelf<T>();
        return Self as T;
    }

    /// <summary>Replaces the player's own user.</summary>
    public void UpdateSelf<T>(T user) where T : ExtendedUser
    {
        Syncer.WriteSelf(user)
            .Then(() => SetSelf(user))
            .Catch(_ => ReportFail(new Fail.UserUpdate<T>(user)));
    }

    internal void SetSelf<T>(T user) where T : ExtendedUser
    {
        Self = user;
        NotifySelfUpdated(user);
    }

    /// <summary>Allows requests from now on, and notifies everybody who is waiting for that.</summary>
    internal void GoLive()
    {
        IsLive = true;
        NotifyInitialized();
    }

    /// <summary>Goes live, after storing the player's own user if they are new.</summary>
    private void Start()
    {
        if (Syncer.StoredSelf != null)
        {
            GoLive();
            return;
        }
        var user = _newPlayer!;
        Syncer.WriteSelf(user).Then(() =>
        {
            Self = user;
            GoLive();
        });
    }
}
