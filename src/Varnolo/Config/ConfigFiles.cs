using Newtonsoft.Json;
using Stagix;
using Varnolo.Core.Files;
using Varnolo.Core.Services;

namespace Varnolo.Config;

/// <summary>Finds the files of tables. Shipped ones are in the game's resources, downloaded ones in the data folder.</summary>
/// <param name="dataFolder">Null if nothing is saved between launches.</param>
internal sealed class ConfigFiles(string? dataFolder, Resources? resources = null) : BaseService(autoInitialize: false)
{
    private readonly Resources _resources = resources ?? new();

    /// <summary>The remote values from the last launch that reached the cloud.</summary>
    public GuardedFile? LastRemoteValues { get; } = dataFolder == null ? null : new(Path.Combine(dataFolder, "remote-values.json"));

    /// <param name="dataPath">For example "Data/Features", without an extension.</param>
    public T ReadShipped<T>(string dataPath)
    {
        using var text = _resources.Open(dataPath) ?? throw new FileNotFoundException($"No shipped table '{dataPath}'");
        return Parse<T>(text);
    }

    public static T Read<T>(string path)
    {
        using var text = File.OpenText(path);
        return Parse<T>(text);
    }

    public static T Parse<T>(string text) => Parse<T>(new StringReader(text));

    /// <summary>Throws if the text doesn't contain a table, rather than returning an empty one.</summary>
    private static T Parse<T>(TextReader text)
    {
        using var reader = new JsonTextReader(text);
        return new JsonSerializer { CheckAdditionalContent = true }.Deserialize<T>(reader) ?? throw new JsonException("The text does not contain a table");
    }

    /// <summary>The file for a downloaded baseline of the table with this remote key.</summary>
    public string GetBaselineCache(string remoteKey) => Path.Combine(dataFolder ?? Path.GetTempPath(), remoteKey + ".json");

    protected override Task OnInitialize() => Task.CompletedTask;
}
