using Newtonsoft.Json;
using Varnolo.Online.Cloud;
using Varnolo.Online.Promises;

namespace Varnolo.Online.Kinnet;

/// <summary>
/// Stores the community in the cloud's tree: its users, and the groups they belong to, called houses. At startup, it loads the player's own
/// user, the configurations and the supported game versions.
/// </summary>
/// <param name="version">The version of the game.</param>
public sealed partial class FirebaseRealtimeDatabaseSyncer(ICloud cloud, string version) : Syncer
{
    /// <summary>Returned by functions that leave a stored record as it is.</summary>
    private const TreeChange? NoChange = null;

    /// <summary>A node after an attempt to change it.</summary>
    /// <param name="Map">The node's current dictionary, which is empty if the node doesn't exist any more.</param>
    private sealed record ChangedNode(IReadOnlyDictionary<string, object?> Map)
    {
        public bool Exists => Map.Count > 0;
    }

    private readonly FirebaseReference _nodes = new(cloud.Tree);
    private readonly RecordMapper _mapper = new(useShortNames: true);

    /// <summary>Reads configurations. They are written by hand, so they have the full names of all fields.</summary>
    private readonly RecordMapper _configurationMapper = new(useShortNames: false);

    private readonly HouseFinderOptionsHandler[] _handlers = [new AnyHouseHandler(), new HighestValueHandler()];

    /// <summary>The player's own user as stored in the tree, with the data that only they can read. Null for a new player.</summary>
    private Dictionary<string, object?>? _internalUser;

    private IReadOnlyDictionary<string, object?> _configurations = new Dictionary<string, object?>();

    public override bool HasInternalUser => _internalUser != null;

    private string UserId => cloud.Account.CurrentUser?.Id ?? throw new PromiseException("No user is signed in");

    public override Promise OnInitialize()
    {
        var promise = new Promise();
        _ = Start();
        return promise;

        async Task Start()
        {
            try
            {
                var isSupported = await LoadAndCheckVersion();
                // An outdated game can't use the community: the promise is never fulfilled, so the community never becomes available.
                if (isSupported) promise.Call();
            }
            catch (Exception exception)
            {
                promise.CallException(exception.Message, exception.StackTrace);
            }
        }
    }

    public override T? GetInternalUser<T>() where T : class => _internalUser == null ? null : _mapper.MakeExtendedUser<T>(UserId, _internalUser);

    public override Promise UpdateInternalUser(ExtendedUser user, params IReadOnlyCollection<string> parts) => WriteInternalUser(user, parts).ToPromise();

    public override Promise UpdateExtendedUser<T>(T user, TryChange<T> tryChange) => ChangeUser(user, tryChange).ToPromise();

    public override Promise<T?> GetUser<T>(string userId) where T : class => ReadUser<T>(userId).ToPromise();

    public override Promise<T> FindHouse<T>(HouseFinder.Options options) => GetHandler(options).Handle<T>(options, this);

    public HouseFinderOptionsHandler GetHandler(HouseFinder.Options options) => Array.Find(_handlers, handler => handler.CanHandle(options))
        ?? throw new InvalidOperationException($"No handler found for house option type {options.GetType()}");

    private static Task<TreeSnapshot> Read(TreeNode node) => node.Tree.Read(node.Path);

    private static Task Set(TreeNode node, object? value) => node.Tree.Set(node.Path, value);

    private static Task Update(TreeNode node, IReadOnlyDictionary<string, object?> children) => node.Tree.Update(node.Path, children);

    /// <summary>Changes a node atomically. A node without a value stays as it is.</summary>
    /// <param name="change">Receives the node's dictionary, and returns the change or <see cref="NoChange"/>. If it throws, nothing changes.</param>
    /// <returns>The current node. Null if the function returned <see cref="NoChange"/> or threw.</returns>
    private static async Task<ChangedNode?> Change(TreeNode node, Func<IReadOnlyDictionary<string, object?>, TreeChange?> change)
    {
        var after = await node.Tree.Change(node.Path, value =>
        {
            // There is nothing to change. Don't return NoChange, which means that the function refused. Deleting a missing node has no effect, and the caller
            // then receives a node that doesn't exist.
            if (value == null) return TreeChange.Delete;
            try
            {
                return change(RecordMapper.AsMap(value));
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"[{nameof(FirebaseRealtimeDatabaseSyncer)}] Could not change {node.Path}");
                return NoChange;
            }
        });
        return after == null ? null : new(RecordMapper.AsMap(after.Value));
    }

    /// <summary>Loads the initial data. Returns whether the community supports this version of the game.</summary>
    private async Task<bool> LoadAndCheckVersion()
    {
        if (cloud.Account.CurrentUser == null) await cloud.Account.SignInAnonymously();
        Log.Info($"[{nameof(FirebaseRealtimeDatabaseSyncer)}] Starting for {UserId}");
        var user = Read(_nodes.Users.Child(UserId));
        var versions = Read(_nodes.Versions);
        var configurations = ReadConfigurations();
        await Task.WhenAll(user, versions, configurations);
        _internalUser = user.Result.Value == null ? null : new(RecordMapper.AsMap(user.Result.Value));
        _configurations = configurations.Result;
        var supportedVersions = JsonConvert.DeserializeObject<VersionModel>(versions.Result.Json)?.All;
        return supportedVersions == null || supportedVersions.IsValid(version);
    }

    private async Task<IReadOnlyDictionary<string, object?>> ReadConfigurations()
    {
        try
        {
            return RecordMapper.AsMap((await Read(_nodes.Configurations)).Value);
        }
        catch (CloudException exception)
        {
            throw new PromiseException(Error.ConfigurationNotFound, exception.Message);
        }
    }

    /// <summary>Stores the player's own user. The public parts are also copied to the list of all users.</summary>
    /// <param name="parts">The parts to write. If empty, all of them.</param>
    private async Task WriteInternalUser(ExtendedUser user, IReadOnlyCollection<string> parts)
    {
        user.Id = UserId;
        var map = _mapper.SerializeExtendedUser(user, parts);
        var writesAll = parts.Count == 0 || parts.Contains(User.All);
        string[] publicParts = [User.SourceData, User.PublicData];
        if (!writesAll) publicParts = [.. publicParts.Where(parts.Contains)];
        if (publicParts.Length > 0) await Update(_nodes.UserLookup.Child(UserId), _mapper.SerializeExtendedUser(user, publicParts));
        await Update(_nodes.Users.Child(UserId), map);
        _internalUser ??= [];
        foreach (var (key, value) in map) _internalUser[key] = value;
    }

    private async Task ChangeUser<T>(T user, TryChange<T> tryChange) where T : ExtendedUser, new()
    {
        var after = await Change(_nodes.Users.Child(user.Id!), map =>
        {
            var current = _mapper.MakeExtendedUser<T>(user.Id!, map)!;
            return tryChange(current) ? new TreeChange(_mapper.SerializeExtendedUser(current)) : NoChange;
        });
        if (after == null) throw new PromiseException("The user was not changed");
        _internalUser = after.Exists ? new(after.Map) : null;
        _mapper.ApplyExtendedUser(user, after.Map);
    }

    private async Task<T?> ReadUser<T>(string userId) where T : User, new()
    {
        var user = await Read(_nodes.Users.Child(userId));
        return user.Value == null ? null : _mapper.MakeUser<T>(userId, RecordMapper.AsMap(user.Value));
    }
}
