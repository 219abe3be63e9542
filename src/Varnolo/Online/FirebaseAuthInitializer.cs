using Varnolo.Core.Services;
using Varnolo.Online.Cloud;
using Varnolo.Tracking;

namespace Varnolo.Online;

/// <summary>
/// Signs the player in to the cloud with the account of <see cref="ICloud"/>, without asking them anything. <see cref="AuthenticationSignInService"/> signs in
/// as well, to determine who the player is, and gets the same user.
/// </summary>
internal sealed partial class FirebaseAuthInitializer()
    : BaseOnlineService("FirebaseAuth", "firebase_auth_signed_in", autoInitialize: true), IFirebaseAuthInitializer
{
    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(5);

    // Error messages that just mean the player is offline. The game's own clouds report CloudError.Unavailable instead.
    private static readonly string[] NetworkErrors =
        ["network error", "timeout", "interrupted connection", "unreachable host", "A network error", "An internal error has occurred"];

    [Injected] private partial ICrashReporter CrashReporter { get; }
    [Injected] private partial IFirebaseInitializer FirebaseInitializer { get; }
    [Injected] private partial ICloud Cloud { get; }

    private CloudUser? _user;

    public string? FirebaseUserId { get; private set; }

    public override async Task<bool> TryConnect()
    {
        if (_user is { IsValid: true }) return true;
        using var timeout = new CancellationTokenSource(Timeout);
        try
        {
            await Cloud.Account.SignInAnonymously(timeout.Token);
            _user = Cloud.Account.CurrentUser;
            if (_user == null)
            {
                Log.Info("[FirebaseInitializer] No user is currently signed in.");
                return false;
            }
            FirebaseUserId = _user.Id;
            Log.Info($"[FirebaseInitializer] Firebase User ID: {FirebaseUserId}");
            return true;
        }
        catch (Exception exception) when (exception is OperationCanceledException || exception is CloudException failure && IsNetworkError(failure))
        {
            Log.Warning($"[FirebaseAuthInitializer] Network error during sign-in (expected when offline): {exception.Message}");
        }
        catch (Exception exception)
        {
            CrashReporter.LogException(exception);
            Log.Error($"[FirebaseAuthInitializer] {(exception is CloudException ? "Firebase" : "Unexpected")} error: {exception.Message}");
        }
        return false;
    }

    protected override Task Prepare() => FirebaseInitializer.Initialize();

    internal static bool IsNetworkError(CloudException exception) =>
        exception.Code == CloudError.Unavailable || Array.Exists(NetworkErrors, exception.Message.Contains);
}
