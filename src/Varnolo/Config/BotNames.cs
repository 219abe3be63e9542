/*
 * Supplies random bot names from a loaded table, and tells which names suit a beard by means of a
 * set that is rebuilt from the same table on each load.
 */
using Newtonsoft.Json;

namespace Varnolo.Config;

public interface IBotNamesProvider : IRemoteConfigDataProvider<BotNamesData>
{
    /// <summary>Returns random names from the list without repetition, or the whole list if more are requested.</summary>
    string[] GetUniqueRandomNames(int count);
}

public sealed class BotNamesData
{
    [JsonProperty("botNames")] public string[] BotNames { get; set; } = [];

    /// <summary>The names that suit a character with a beard.</summary>
    [JsonProperty("bearded")] public string[] Bearded { get; set; } = [];
}

public sealed class BotNames : RemoteConfig<BotNames, BotNamesData>, IBotNamesProvider
{
    private BotNames() { }

    /// <summary>
    /// Empty until the first load, so SuitsBeard returns false until then. Matching is
    /// case-sensitive.
    /// </summary>
    private HashSet<string> _bearded = [];

    public IEnumerable<string> Names => Data.BotNames;

    protected override string DataPath => "Data/BotNames";
    protected override string RemoteConfigPath => "botnames";

    public bool SuitsBeard(string name) => _bearded.Contains(name);

    protected override void OnLoadedData() => _bearded = [.. Data.Bearded];

    public string[] GetUniqueRandomNames(int count)
    {
        // The swaps below need a copy, or they would reorder the shared table.
        string[] names = [.. Data.BotNames];
        count = Math.Clamp(count, 0, names.Length);
        // Shuffles only the part that is returned. With A B C D and a count of 2, picking 2 and
        // then 3 gives C B A D, then C D A B, and returns C and D.
        for (var i = 0; i < count; i++)
        {
            var pickedIndex = Random.Range(i, names.Length);
            (names[i], names[pickedIndex]) = (names[pickedIndex], names[i]);
        }
        return names[..count];
    }
}
