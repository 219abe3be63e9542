using Varnolo.Core.Services;
using Varnolo.Online.Cloud;

namespace Varnolo.Online;

/// <summary>Brings the player online at the start. Whether that works or not, everybody knows afterwards who plays.</summary>
public sealed class AuthenticationSignInService() : OnlineStart("AuthenticationSignIn", "auth_signed_in", autoInitialize: false)
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(5);

    private StagixServicesInitializer _stagixServicesInitializer = null!;
    private PlayerIdentity _identity = null!;
    private NewPlayer _newPlayer = null!;
    private ICloud _cloud = null!;

    /// <summary>The player's id, the same that <see cref="IPlayerIdProvider"/> yields; empty before it is settled.</summary>
    public string PlayerId => _identity.PlayerId ?? "";

    /// <inheritdoc cref="NewPlayer.IsNewUser"/>
    public bool IsNewUser => _newPlayer.IsNewUser;

    /// <inheritdoc cref="NewPlayer.MarkUserAsReturning"/>
    public void MarkUserAsReturning() => _newPlayer.MarkUserAsReturning();

    public override async Task<bool> TryConnect()
    {
        var user = await SignIn();
        var playerId = await _identity.Settle(user?.Id);
        Log.Info($"[AuthenticationSignInService] Signed in: {user != null}, PlayerID: {playerId} (New User: {IsNewUser})");
        return user != null;
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        base.ResolveDependencies(dependencyResolver);
        dependencyResolver.Inject(out _stagixServicesInitializer);
        dependencyResolver.Inject(out _identity);
        dependencyResolver.Inject(out _newPlayer);
        dependencyResolver.Inject(out _cloud);
    }

    protected override Task Prepare() => _stagixServicesInitializer.Initialize();

    private async Task<CloudUser?> SignIn()
    {
        if (_cloud.Account.CurrentUser is { IsValid: true } user) return user;
        using var limit = new CancellationTokenSource(Patience);
        try
        {
            await _cloud.Account.SignInAnonymously(limit.Token);
            return _cloud.Account.CurrentUser;
        }
        catch (Exception exception)
        {
            Log.Warning($"[AuthenticationSignInService] Unable to connect online: {exception.Message}");
            return null;
        }
    }
}
