using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace Varnolo.Tests.App;

/// <summary>Records which of the game's own types this test writes as JSON, regardless of what else runs at the same time.</summary>
internal sealed class JsonTypeRecorder : DefaultContractResolver, IDisposable
{
    private static readonly AsyncLocal<JsonTypeRecorder?> Current = new();

    static JsonTypeRecorder() => JsonConvert.DefaultSettings = static () => Current.Value is { } recorder ? new() { ContractResolver = recorder } : null!;

    public JsonTypeRecorder() => Current.Value = this;

    public HashSet<Type> Types { get; } = [];

    public override JsonContract ResolveContract(Type type)
    {
        if (type.Namespace?.StartsWith(nameof(Varnolo), StringComparison.Ordinal) == true) Types.Add(type);
        return base.ResolveContract(type);
    }

    public void Dispose() => Current.Value = null;
}
