/*
 * Gets a cloud user, reusing the current one or signing in anonymously, and then has the player's
 * id determined from it. The base class awaits Prepare before it registers the service with the
 * gateway, which connects through TryConnect. A failed sign-in is logged and becomes a null user,
 * so the id is still determined.
 */
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;

namespace Varnolo.Online;

/// <summary>Signs the player in at startup. Determines the player's id even if the sign-in fails.</summary>
public sealed partial class AuthenticationSignInService() : BaseOnlineService("AuthenticationSignIn", "auth_signed_in", autoInitialize: false)
{
    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(5);

    [Injected] private partial StagixServicesInitializer StagixServicesInitializer { get; }
    [Injected] private partial PlayerIdentity Identity { get; }
    [Injected] private partial NewPlayer NewPlayer { get; }
    [Injected] private partial ICloud Cloud { get; }

    /// <summary>The player's id, as provided by <see cref="IPlayerIdProvider"/>. Empty until it's determined.</summary>
    public string PlayerId => Identity.PlayerId ?? "";

    /// <inheritdoc cref="NewPlayer.IsNewUser"/>
    public bool IsNewUser => NewPlayer.IsNewUser;

    /// <inheritdoc cref="NewPlayer.MarkUserAsReturning"/>
    public void MarkUserAsReturning() => NewPlayer.MarkUserAsReturning();

    /// <summary>
    /// The result tells only whether there is a cloud user. PlayerId may be set even when it's
    /// false.
    /// </summary>
    public override async Task<bool> TryConnect()
    {
        var user = await SignIn();
        // Runs with a null id after a failed sign-in, so don't return before it.
        var playerId = await Identity.DetermineId(user?.Id);
        Log.Info($"[AuthenticationSignInService] Signed in: {user != null}, PlayerID: {playerId} (New User: {IsNewUser})");
        return user != null;
    }

    protected override Task Prepare() => StagixServicesInitializer.Initialize();

    private async Task<CloudUser?> SignIn()
    {
        // A user who is still valid needs no new sign-in, so repeated attempts are cheap.
        if (Cloud.Account.CurrentUser is { IsValid: true } user) return user;
        using var timeout = new CancellationTokenSource(Timeout);
        try
        {
            await Cloud.Account.SignInAnonymously(timeout.Token);
            return Cloud.Account.CurrentUser;
        }
        catch (Exception exception)
        {
            // Cancellation by the timeout also ends up here, so it counts as a failed sign-in.
            Log.Warning($"[AuthenticationSignInService] Unable to connect online: {exception.Message}");
            return null;
        }
    }
}
