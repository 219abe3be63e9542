using System.Security.Cryptography;
using System.Text;
using Newtonsoft.Json;
using Stagix;
using Varnolo.Online.Cloud.Remote;
using Varnolo.Online.Referee;

namespace Varnolo.Online.Cloud.Embedded;

/// <summary>
/// The identity of this installation. It's created once and kept in its own file, because players who lose it also lose access to their saves in the cloud.
/// </summary>
internal sealed class EmbeddedAccount(CloudLink link, string? path) : ICloudAccount, IDisposable
{
    /// <param name="Id">The user's id in the cloud on this machine.</param>
    /// <param name="Secret">Proves to that cloud that the id belongs to this user.</param>
    /// <param name="Installation">See <see cref="GetInstallationId"/>.</param>
    private sealed record Identity(
        [property: JsonProperty("id")] string Id,
        [property: JsonProperty("secret")] string Secret,
        [property: JsonProperty("installation")] string Installation)
    {
        /// <summary>The key that identifies this installation to servers.</summary>
        [JsonProperty("key", NullValueHandling = NullValueHandling.Ignore)] public string? Key { get; init; }
    }

    private const int SecretLength = 43;
    private const string Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";

    private readonly Lock _lock = new();
    private readonly GuardedFile? _file = path == null ? null : new(path);
    private Identity? _identity;
    private Timer? _retry;
    private bool _isDisposed;

    /// <summary>How long to wait before trying to write the file again, for example when the disk was full.</summary>
    internal static TimeSpan PauseAfterFailure { get; set; } = TimeSpan.FromSeconds(5);

    public CloudUser? CurrentUser => link.User;

    public async Task SignInAnonymously(CancellationToken cancellation = default)
    {
        link.RequestedSignIn = SignInAnonymously;
        var identity = await Task.Run(GetIdentity, cancellation);
        var secret = SHA256.HashData(Encoding.UTF8.GetBytes(identity.Secret));
        await link.RunWithoutUser(
            session =>
            {
                // If the cloud doesn't know the account yet, accept any secret and store it. From then on, the secret must match.
                session.Execute("INSERT OR IGNORE INTO accounts (id, secret) VALUES ($0, $1)", identity.Id, secret);
                var storedSecret = session.Query("SELECT secret FROM accounts WHERE id = $0", static row => (byte[])row.GetValue(0), identity.Id)[0];
                if (!CryptographicOperations.FixedTimeEquals(storedSecret, secret))
                    throw new CloudException(CloudError.Unauthenticated, "The account's secret is wrong");
                return true;
            },
            cancellation);
        if (link.User is { IsValid: true }) return;
        link.User = new(identity.Id);
        _ = Housekeeping.Sweep(link.Database);
    }

    public Task<IReadOnlyList<string>> FindPlayers(CancellationToken cancellation = default) => link.Run((_, access) => access.Players.FindAll(), cancellation);

    public async Task<string> GetInstallationId() => (await Task.Run(GetIdentity)).Installation;

    /// <summary>Returns the key that identifies this installation to servers. A missing or damaged key is replaced by a new one.</summary>
    public AccountKey GetKey()
    {
        lock (_lock)
        {
            try
            {
                if (GetIdentity().Key is { } storedKey) return AccountKey.Read(storedKey);
            }
            catch (CryptographicException exception)
            {
                Log.Error($"[EmbeddedAccount] Could not read the account, so servers will treat this as a new player: {exception.Message}");
            }
            var key = AccountKey.Create();
            _identity = GetIdentity() with { Key = key.Write() };
            Save(_identity);
            return key;
        }
    }

    public void Dispose()
    {
        lock (_lock)
        {
            _isDisposed = true;
            _retry?.Dispose();
        }
    }

    private Identity GetIdentity()
    {
        lock (_lock) return _identity ??= Read() ?? Create();
    }

    private Identity? Read()
    {
        if (_file?.Read() is not { Text: { } text }) return null;
        try
        {
            var identity = JsonConvert.DeserializeObject<Identity>(text);
            var isComplete = identity is { Id.Length: > 0, Secret.Length: > 0, Installation.Length: > 0 };
            return isComplete ? identity : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    private Identity Create()
    {
        // Create the key now, because servers derive the id from it. Otherwise someone else could take the id before the player first connects.
        using var key = AccountKey.Create();
        var identity = new Identity(Id: key.Account, Secret: RandomNumberGenerator.GetString(Letters, SecretLength), Installation: key.Account)
        {
            Key = key.Write(),
        };
        Save(identity);
        return identity;
    }

    private void Save(Identity identity)
    {
        if (_file == null) return;
        try
        {
            // Write the file twice to create a backup as well, because it hardly ever changes again.
            for (var i = 0; i < 2; i++) _file.Write(JsonConvert.SerializeObject(identity));
            // Other users of this machine mustn't read the secret.
            foreach (var file in (string[])[_file.Path, _file.BackupPath])
                if (!OperatingSystem.IsWindows()) File.SetUnixFileMode(file, UnixFileMode.UserRead | UnixFileMode.UserWrite);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            if (_retry == null) Log.Exception(exception, "[EmbeddedAccount] Could not save the account; retrying");
            _retry ??= new(_ => SaveAgain());
            _retry.Change(PauseAfterFailure, Timeout.InfiniteTimeSpan);
        }
    }

    private void SaveAgain()
    {
        lock (_lock)
            if (!_isDisposed) Save(_identity!);
    }
}
