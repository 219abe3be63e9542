/*
 * Sets up a private world for tests of config tables: a temporary folder, an embedded cloud whose
 * database lies in it, and a registry with the services that loading needs. A test first prepares
 * its input with Ship (shipped tables), Serve (remote values) and Store (cloud files), then calls
 * Load, which registers the tables and initializes them. Tables are singletons of the process, so
 * they are reset when a world is created and again when it is disposed. Fruits is a small table
 * for trying out merges without depending on the game's own data.
 */
using System.Text;
using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Tests.Tracking;
using Varnolo.Tracking;

namespace Varnolo.Tests.Config;

/// <summary>Provides the services that config tables need, with a separate cloud and data folder.</summary>
sealed class ConfigWorld : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    private readonly EmbeddedCloud _cloud;
    private readonly CloudAdmin _admin;

    /// <param name="ownResources">Whether the test writes the shipped tables itself, instead of using the game's.</param>
    public ConfigWorld(TimeSpan? downloadTimeout = null, bool ownResources = true)
    {
        ForgetTables();
        // Ship writes with File.WriteAllText, which doesn't create missing folders.
        Directory.CreateDirectory(Path.Combine(_folder, "resources", "Data"));
        var file = Path.Combine(_folder, "cloud.db");
        _cloud = new(file, null, Cloud);
        _admin = new(file);
        Registry.RegisterService<ICloud>(_cloud);
        Registry.RegisterService<OwnCloud>(null);
        Registry.RegisterService(Exceptions);
        Registry.RegisterService<ILoadingPhaseTrackingManager>(new LoadingPhaseTrackingManager());
        Registry.RegisterService<ITrackingManager>(new RecordedTracking());
        Registry.RegisterService(new ConfigFiles(_folder, ownResources ? new(Path.Combine(_folder, "resources")) : null));
        Registry.RegisterService(new RemoteConfigManager(downloadTimeout ?? TimeSpan.FromSeconds(10)));
        Registry.RegisterService(Initializer);
    }

    public ServiceRegistry Registry { get; } = new();
    public CloudConditions Cloud { get; } = new();
    public ExceptionsStore Exceptions { get; } = new();
    public ConfigsInitializer Initializer { get; } = new();

    public void Ship(string dataPath, string text) => File.WriteAllText(Path.Combine(_folder, "resources", dataPath + ".json"), text);

    /// <summary>
    /// Waits for each value to be written, so that a following Load can't run ahead of it.
    /// </summary>
    public void Serve(params (string Key, string Text)[] values)
    {
        foreach (var (key, text) in values) _admin.SetRemoteValue(key, text).Wait();
    }

    public void Store(string objectPath, string text) => _admin.PutFile(objectPath, Encoding.UTF8.GetBytes(text)).Wait();

    /// <summary>
    /// The cached baseline lies in the data folder itself, apart from the shipped tables under
    /// "resources".
    /// </summary>
    public string CacheOf(string key) => Path.Combine(_folder, key + ".json");

    /// <summary>Returns every table of the game.</summary>
    public static IRemoteConfig[] FindTables() =>
        [.. typeof(ConfigsInitializer).Assembly.GetTypes().Where(type => type is { IsAbstract: false } && type.IsAssignableTo(typeof(IRemoteConfig)))
            .Select(type => (IRemoteConfig)Singleton(type).GetProperty("Instance")!.GetValue(null)!)];

    /// <summary>Resets all tables. They live as long as the process, and a test that ran the complete game leaves its own behind.</summary>
    public static void ForgetTables() => Reset(FindTables());

    /// <summary>
    /// Tables are registered under their concrete type before dependencies are resolved, and
    /// initialized last. Without arguments it just starts the services. The limit of 20 seconds
    /// leaves room for the default download timeout of 10.
    /// </summary>
    public void Load(params IRemoteConfig[] tables)
    {
        foreach (var table in tables) Registry.RegisterService(table.GetType(), table);
        Registry.ResolveServiceDependencies(null);
        Assert.True(Initializer.Initialize().Wait(TimeSpan.FromSeconds(20)));
    }

    public void Dispose()
    {
        // The admin and the cloud work on the database inside the folder, so they are closed
        // before it is deleted.
        _admin.Dispose();
        _cloud.Dispose();
        TestFolder.Delete(_folder);
        Reset(Initializer.RemoteConfigs);
    }

    private static void Reset(IEnumerable<IRemoteConfig> tables)
    {
        foreach (var table in tables) Singleton(table.GetType()).GetMethod("Reset")!.Invoke(null, null);
    }

    /// <summary>
    /// Instance and Reset are static members of the generic base. Reflection on the table type
    /// doesn't return inherited static members by default, so the closed type, such as Singleton of
    /// Fruits, is asked instead.
    /// </summary>
    private static Type Singleton(Type table) => typeof(Singleton<>).MakeGenericType(table);
}

sealed class FruitsData : IDiffableRemoteConfigData
{
    [JsonProperty("baseline")] public string? Baseline { get; set; }
    [JsonProperty("fruits")] public List<Fruit> Fruits { get; set; } = [];
    [JsonProperty("crates")] public List<Crate>? Crates { get; set; }
}

/// <summary>A row that can't be changed in place.</summary>
record struct Crate([property: JsonProperty("id")] object? Id, [property: JsonProperty("size")] int Size) : IDiffableRemoteConfigDataItem;

sealed class Fruit : IDiffableRemoteConfigDataItem
{
    /// <summary>
    /// Typed as object so that the JSON type survives: 2 is read as a number and "2" as a string,
    /// and the two don't match.
    /// </summary>
    [JsonProperty("id")] public object? Id { get; set; }
    [JsonProperty("name")] public string? Name { get; set; }
    [JsonProperty("weight")] public int Weight { get; set; }
    [JsonProperty("taste")] public Taste? Taste { get; set; }
}

/// <summary>
/// Nullable numbers tell a missing value from 0, which a plain int such as Weight can't do.
/// </summary>
sealed record Taste([property: JsonProperty("sweet")] int? Sweet, [property: JsonProperty("sour")] int? Sour);

sealed class Fruits : RemoteConfig<Fruits, FruitsData>
{
    private Fruits() { }

    protected override string DataPath => "Data/Fruits";
    protected override string RemoteConfigPath => "fruits";

    /// <summary>
    /// Gives the table in one line for easy comparison: weight 5 and a sour taste of 2 make
    /// "kiwi5:/2", and a fruit without taste is just "fig3".
    /// </summary>
    public string Text =>
        string.Join(' ', Data.Fruits.Select(fruit => $"{fruit.Name}{fruit.Weight}{(fruit.Taste is { } taste ? $":{taste.Sweet}/{taste.Sour}" : "")}"));
}
