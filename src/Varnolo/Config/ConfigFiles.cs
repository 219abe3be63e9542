using System.Reflection;
using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;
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

    /// <summary>Parses a remote table. A text that is null there counts as omitted and has its default value.</summary>
    public static T ParseRemote<T>(string text) => Parse<T>(new StringReader(text), RemoteContracts.Instance);

    /// <summary>Throws if the text doesn't contain a table, rather than returning an empty one.</summary>
    private static T Parse<T>(TextReader text, IContractResolver? contracts = null)
    {
        using var reader = new JsonTextReader(text);
        var serializer = new JsonSerializer { CheckAdditionalContent = true };
        if (contracts != null) serializer.ContractResolver = contracts;
        return serializer.Deserialize<T>(reader) ?? throw new JsonException("The text does not contain a table");
    }

    /// <summary>The file for a downloaded baseline of the table with this remote key.</summary>
    public string GetBaselineCache(string remoteKey) => Path.Combine(dataFolder ?? Path.GetTempPath(), remoteKey + ".json");

    protected override Task OnInitialize() => Task.CompletedTask;

    private sealed class RemoteContracts : DefaultContractResolver
    {
        public static readonly RemoteContracts Instance = new();

        protected override JsonProperty CreateProperty(MemberInfo member, MemberSerialization memberSerialization)
        {
            var property = base.CreateProperty(member, memberSerialization);
            if (property.PropertyType == typeof(string)) property.NullValueHandling = NullValueHandling.Ignore;
            return property;
        }
    }
}
