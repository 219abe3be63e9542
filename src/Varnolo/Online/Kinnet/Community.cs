namespace Varnolo.Online.Kinnet;

/// <summary>Passes a community on as part of a configuration. The game itself uses its community directly.</summary>
public sealed record Configuration(Community Community);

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
    private const string NotAMember = "Cannot update a house that the user is not a member of.";

    private Syncer? _syncer;
    private ExtendedUser? _defaultUser;

    /// <summary>Whether the player's user record has been loaded. Other requests are only possible after that.</summary>
    public bool IsLive { get; private set; }

    /// <summary>The player's own record, including the data that only they can read. The syncer calls it the internal user.</summary>
    public ExtendedUser? Self { get; private set; }

    public HouseFinder? HouseFinder { get; private set; }

    /// <summary>This community, for code that expects a configuration. The game itself doesn't need it.</summary>
    public Configuration? Configuration { get; private set; }

    public Syncer Syncer => _syncer ?? throw new InvalidOperationException("Community was built without a syncer");

    /// <summary>Starts using the syncer. As soon as it's ready and has the player's record, <see cref="CompleteInitialize"/> is called.</summary>
    /// <param name="defaultUser">The initial user data of a new player.</param>
    public void Setup(Syncer syncer, ExtendedUser defaultUser)
    {
        _syncer = syncer;
        _defaultUser = defaultUser;
        HouseFinder = new(this);
        Configuration = new(this);
        if (syncer.IsInitialized) Begin();
        else syncer.AddInitializeListener(this);
    }

    /// <summary>Called when the syncer is ready.</summary>
    void Syncer.InitializeListener.OnInitialize() => Begin();

    /// <summary>Allows requests from now on, and notifies everybody who is waiting for that.</summary>
    public void CompleteInitialize()
    {
        IsLive = true;
        InitializedListeners.Notify<InitializedListener>(static listener => listener.OnInitialized());
    }

    /// <summary>Returns the player's user record, which is loaded when it is first needed. Null if it isn't a <typeparamref name="T"/>.</summary>
    public T? GetSelf<T>() where T : ExtendedUser, new() => (Self ??= Syncer.GetInternalUser<T>()) as T;

    /// <summary>Creates a user without any data, for the caller to fill in.</summary>
    public T PrepareExtendedUser<T>() where T : ExtendedUser, new() => new();

    /// <summary>Replaces the player's own record.</summary>
    public void UpdateSelf<T>(T user) where T : ExtendedUser => Syncer.UpdateInternalUser(user)
        .Then(() => SetSelf(user))
        .Catch(_ => ReportFail(new Fail.UserUpdate<T>(user)));

    internal void SetSelf<T>(T user) where T : ExtendedUser
    {
        Self = user;
        SelfListeners.Notify<SelfListener<T>>(listener => listener.OnSelfUpdated(user));
    }

    /// <summary>Makes the community available. The record of a new player is stored first.</summary>
    private void Begin()
    {
        if (Syncer.HasInternalUser)
        {
            CompleteInitialize();
            return;
        }
        var user = _defaultUser!;
        Syncer.UpdateInternalUser(user).Then(() =>
        {
            Self = user;
            CompleteInitialize();
        });
    }
}
