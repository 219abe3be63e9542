namespace Varnolo.Online.Kinnet;

/// <summary>What a community was built with.</summary>
public sealed record Configuration(Community Community);

/// <summary>
/// Players and the houses they belong to. Whoever asks for something is not answered himself: all listeners hear of
/// it, and if it fails, those of the failure do.
/// </summary>
public sealed partial class Community : Syncer.InitializeListener
{
    private const string NotAMember = "Cannot update a house that the user is not a member of.";

    private Syncer? _syncer;
    private ExtendedUser? _defaultUser;

    /// <summary>Tells apart what a house is updated for, while its listeners are told.</summary>
    public static string? Context { get; private set; }

    /// <summary>Whether the player is known here, so that all the rest can be asked for.</summary>
    public bool IsLive { get; private set; }

    public ExtendedUser? Self { get; private set; }

    public HouseFinder? HouseFinder { get; private set; }

    public Configuration? Configuration { get; private set; }

    public Syncer Syncer => _syncer ?? throw new InvalidOperationException("Community was built without a syncer");

    public static bool IsContext(string? context) => Context == context;

    /// <returns>The one before.</returns>
    public static string? SwitchContext(string? context)
    {
        var previous = Context;
        Context = context;
        return previous;
    }

    /// <param name="defaultUser">Who a new player is at first.</param>
    public void Setup(Syncer syncer, ExtendedUser defaultUser)
    {
        _syncer = syncer;
        _defaultUser = defaultUser;
        HouseFinder = new(this);
        Configuration = new(this);
        if (syncer.IsInitialized) Begin();
        else syncer.AddInitializeListener(this);
    }

    void Syncer.InitializeListener.OnInitialize() => Begin();

    public void CompleteInitialize()
    {
        IsLive = true;
        _initialized.Tell<InitializedListener, int>(0, static (listener, _) => listener.OnInitialized());
    }

    /// <summary>Null if the player is of another kind.</summary>
    public T? GetSelf<T>() where T : ExtendedUser, new() => (Self ??= Syncer.GetInternalUser<T>()) as T;

    public T PrepareExtendedUser<T>() where T : ExtendedUser, new() => new();

    public void UpdateSelf<T>(T user) where T : ExtendedUser => Syncer.UpdateInternalUser(user)
        .Then(() => KeepSelf(user))
        .Catch(_ => TriggerFail(new Fail.UserUpdate<T>(user)));

    /// <inheritdoc cref="Syncer.UpdateExtendedUser"/>
    public void UpdateExtendedUser<T>(T user, Predicate<T> operation) where T : ExtendedUser, new() => Syncer.UpdateExtendedUser(user, operation)
        .Then(() => KeepSelf(user))
        .Catch(_ => TriggerFail(new Fail.UserUpdate<T>(user)));

    public void GetUser<T>(string userId) where T : User, new() => Syncer.GetUser<T>(userId)
        .Then(user => _userRetreived.Tell<UserRetreivedListener<T>, T?>(user, static (listener, found) => listener.OnUserRetreived(found)))
        .Catch(_ => TriggerFail(new Fail.UserRetrieve<T>(userId)));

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

    private void KeepSelf<T>(T user) where T : ExtendedUser
    {
        Self = user;
        TriggerSelf(user);
    }
}
