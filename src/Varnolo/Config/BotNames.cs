using Newtonsoft.Json;

namespace Varnolo.Config;

public interface IBotNamesProvider : IRemoteConfigDataProvider<BotNamesData>
{
    /// <summary>Names from different places of the list; all of them when more are asked for.</summary>
    string[] GetUniqueRandomNames(int count);
}

public sealed class BotNamesData
{
    [JsonProperty("botNames")] public string[] BotNames { get; set; } = [];

    /// <summary>Those of them that a beard suits.</summary>
    [JsonProperty("bearded")] public string[] Bearded { get; set; } = [];
}

public sealed class BotNames : RemoteConfig<BotNames, BotNamesData>, IBotNamesProvider
{
    private BotNames() { }

    private HashSet<string> _bearded = [];

    public IEnumerable<string> Names => Data.BotNames;

    protected override string DataPath => "Data/BotNames";
    protected override string RemoteConfigPath => "botnames";

    public bool SuitsBeard(string name) => _bearded.Contains(name);

    protected override void OnLoadedData() => _bearded = [.. Data.Bearded];

    public string[] GetUniqueRandomNames(int count)
    {
        string[] names = [.. Data.BotNames];
        count = Math.Clamp(count, 0, names.Length);
        for (var i = 0; i < count; i++)
        {
            var other = Random.Range(i, names.Length);
            (names[i], names[other]) = (names[other], names[i]);
        }
        return names[..count];
    }
}
