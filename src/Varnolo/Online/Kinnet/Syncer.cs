using Newtonsoft.Json;
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;
using Varnolo.Online.Promises;

namespace Varnolo.Online.Kinnet;

/// <summary>
/// Stores the community in the cloud's tree: its users, and the groups they belong to, called houses. A method that fails throws an exception whose message is
/// one of the constants in <see cref="Error"/>, or the cloud's own message.
/// </summary>
/// <param name="version">The version of the game.</param>
public partial class Syncer(ICloud cloud, string version)
{
    /// <summary>Begins the log messages, in which the cloud's tree is called the Firebase realtime database.</summary>
    private const string LogTag = "[FirebaseRealtimeDatabaseSyncer]";

    public interface InitializeListener
    {
        void OnInitialize();
    }

    /// <summary>Whether the community has been loaded.</summary>
    public bool IsInitialized { get; private set; }

    /// <summary>Notified when the community has been loaded.</summary>
    internal ListenerList<InitializeListener> InitializeListeners { get; } = new(nameof(Syncer));

    internal FirebaseReference Nodes { get; } = new(cloud.Tree);

    internal RecordMapper Mapper { get; set; } = new(useShortNames: true);

    /// <summary>The player's own user as stored in the tree, with the data that only they can read. Null for a new player.</summary>
    internal Dictionary<string, object?>? StoredSelf { get; set; }

    /// <summary>Initial data for new houses, by the id of the configuration.</summary>
    internal IReadOnlyDictionary<string, object?> Configurations { get; private set; } = new Dictionary<string, object?>();

    private string UserId => cloud.Account.CurrentUser?.Id ?? throw new PromiseException("No user is signed in");

    /// <summary>Loads the community. It stays uninitialised if the cloud is unavailable or this version of the game isn't supported.</summary>
    public void Initialize()
    {
        Load().Then(isSupported =>
        {
            if (!isSupported) return;
            IsInitialized = true;
            InitializeListeners.Notify(static listener => listener.OnInitialize());
        });
    }

    /// <summary>Returns the player's own user as it was last loaded or written. Null for a new player.</summary>
    public T? GetSelf<T>() where T : ExtendedUser, new() => StoredSelf == null ? null : Mapper.MakeExtendedUser<T>(UserId, StoredSelf);

    /// <summary>Writes the player's own user. The public parts are also copied to the list of all users.</summary>
    public async Task WriteSelf(ExtendedUser user, RecordParts parts = RecordParts.All)
    {
        user.Id = UserId;
        var map = Mapper.SerializeExtendedUser(user, parts);
        var listedParts = parts & RecordParts.Listed;
        if (listedParts != RecordParts.None) await Update(Nodes.UserLookup.Child(UserId), Mapper.SerializeExtendedUser(user, listedParts));
        await Update(Nodes.Users.Child(UserId), map);
        StoredSelf ??= [];
        foreach (var (key, value) in map) StoredSelf[key] = value;
    }

    /// <summary>Loads the initial data. Returns whether the community supports this version of the game.</summary>
    internal async Task<bool> Load()
    {
        try
        {
            if (cloud.Account.CurrentUser == null) await cloud.Account.SignInAnonymously();
            Log.Info($"{LogTag} Starting for {UserId}");
            var user = Read(Nodes.Users.Child(UserId));
            var versions = Read(Nodes.Versions);
            var configurations = ReadConfigurations();
            await Task.WhenAll(user, versions, configurations);
            StoredSelf = user.Result.Value == null ? null : new(RecordMapper.AsMap(user.Result.Value));
            Configurations = configurations.Result;
            var supportedVersions = JsonConvert.DeserializeObject<VersionModel>(versions.Result.Json)?.All;
            return supportedVersions == null || supportedVersions.IsValid(version);
        }
        catch (Exception exception)
        {
            // Promises report the innermost exception. Here, the outermost one is more helpful.
            throw new PromiseException(exception.Message, exception.StackTrace);
        }
    }

    private async Task<IReadOnlyDictionary<string, object?>> ReadConfigurations()
    {
        try
        {
            return RecordMapper.AsMap((await Read(Nodes.Configurations)).Value);
        }
        catch (CloudException exception)
        {
            throw new PromiseException(Error.ConfigurationNotFound, exception.Message);
        }
    }
}
