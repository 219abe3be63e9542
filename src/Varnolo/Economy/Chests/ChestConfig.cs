using Newtonsoft.Json;
using Varnolo.Config;

namespace Varnolo.Economy.Chests;

public sealed class ChestsConfigData
{
    [JsonProperty("chests")] public List<Chest> Chests { get; init; } = [];
}

public interface IChestConfigProvider : IRemoteConfigDataProvider<ChestsConfigData>
{
    /// <summary>Returns <see cref="Chest.None"/> for an unknown name.</summary>
    Chest GetChest(string name);

    IEnumerable<Chest> GetChestsOfType(string type);

    /// <summary>The chest to use if no other one is found.</summary>
    Chest GetDefault();
}

internal sealed class ChestConfig : RemoteConfig<ChestConfig, ChestsConfigData>, IChestConfigProvider
{
    public const string DefaultChestName = "default";

    // Always replace the whole dictionary, because tables are loaded on other threads.
    private volatile OrderedDictionary<string, Chest> _chests = [];

    private ChestConfig() { }

    protected override string DataPath => "Data/Chests";
    protected override string RemoteConfigPath => "chests";

    public Chest GetChest(string name) => _chests.GetValueOrDefault(name, Chest.None);

    public IEnumerable<Chest> GetChestsOfType(string type)
    {
        // If a remote table has chests of this type, they replace all shipped ones.
        var chests = Data.Chests.FindAll(chest => chest.Type == type);
        return chests.Count > 0 ? chests : _chests.Values.Where(chest => chest.Type == type);
    }

    public Chest GetDefault() => GetChest(DefaultChestName);

    /// <summary>Keeps chests that a remote table omits. A saved offer may refer to them, and players can't continue without boss chests.</summary>
    protected override void OnLoadedData()
    {
        var chests = new OrderedDictionary<string, Chest>(_chests);
        foreach (var chest in LoadShipped().Chests.Concat(Data.Chests)) chests[chest.Name] = chest;
        _chests = chests;
    }
}
