using Varnolo.Core.Services;
using Varnolo.Online.Cloud;
using Varnolo.Tracking;

namespace Varnolo.Online;

/// <inheritdoc cref="IFirebaseInitializer"/>
public sealed class FirebaseInitializer() : OnlineStart("Firebase", "firebase_signed_in", autoInitialize: false), IFirebaseInitializer
{
    private const string InstallationIdKey = "installation_id";

    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(5);

    private ICrashReporter _crashReporter = null!;
    private IFirebaseAnalyticsProvider _analytics = null!;
    private ICloud _cloud = null!;

    public string? SessionId { get; private set; }

    /// <summary>Empty until the cloud has connected once.</summary>
    public string InstallationId { get; private set; } = "";

    public ICloud? FirebaseApp { get; private set; }

    public IDocumentStore? FirebaseFirestore => FirebaseApp?.Documents;

    public override async Task<bool> TryConnect()
    {
        var status = await CheckDependencies();
        FirebaseApp = status == CloudStatus.Available ? _cloud : null;
        if (FirebaseApp == null)
        {
            Log.Error($"Could not resolve all Firebase dependencies: {status}\nFirebase Stagix SDK is not safe to use here");
            return false;
        }
        SessionId = $"{Guid.NewGuid()}";
        _crashReporter.SetCustomKey("SessionID", SessionId);
        if (InstallationId == "") await SetInstallationIdUserProperty();
        return true;
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        base.ResolveDependencies(dependencyResolver);
        dependencyResolver.Inject(out _crashReporter);
        dependencyResolver.Inject(out _analytics);
        dependencyResolver.Inject(out _cloud);
    }

    private async Task<CloudStatus> CheckDependencies()
    {
        using var limit = new CancellationTokenSource(Patience);
        try
        {
            await _cloud.Initialize();
            return await _cloud.Check(limit.Token);
        }
        catch (OperationCanceledException)
        {
            return CloudStatus.Away;
        }
    }

    private async Task SetInstallationIdUserProperty()
    {
        try
        {
            InstallationId = await _cloud.Account.GetInstallationId();
            Log.Info($"[FirebaseInitializer] Installation ID: {InstallationId}");
            _analytics.SetUserProperty(InstallationIdKey, InstallationId);
            _crashReporter.SetCustomKey(InstallationIdKey, InstallationId);
        }
        catch (Exception exception)
        {
            Log.Error($"[FirebaseInitializer] Failed to retrieve Installation ID: {exception.Message}");
        }
    }
}

/// <inheritdoc cref="IFirebaseAppProvider"/>
public sealed class FirebaseAppProvider() : BaseService(autoInitialize: false), IFirebaseAppProvider
{
    private const string FirebaseServiceId = "Firebase";

    private IFirebaseInitializer _firebaseInitializer = null!;
    private IGatewayService _gatewayService = null!;

    public Task<Result<ICloud>> TryGetFirebaseApp() => _gatewayService.ExecuteOnlineTask(
        FirebaseServiceId,
        () => Task.FromResult(Result<ICloud>.Success(_firebaseInitializer.FirebaseApp ?? throw new InvalidOperationException("Firebase App should not be null"))),
        static () => Task.FromResult(Result<ICloud>.Failure("[FirebaseAppProvider] Firebase is not online")));

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _firebaseInitializer);
        dependencyResolver.Inject(out _gatewayService);
    }

    protected override async Task OnInitialize()
    {
        await _firebaseInitializer.Initialize();
        await _gatewayService.Initialize();
    }
}
