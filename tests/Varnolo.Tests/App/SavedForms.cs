using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace Varnolo.Tests.App;

/// <summary>Records which of the game's own types this test writes as JSON, regardless of what else runs at the same time.</summary>
internal sealed class SavedForms : DefaultContractResolver, IDisposable
{
    private static readonly AsyncLocal<SavedForms?> Current = new();

    static SavedForms() => JsonConvert.DefaultSettings = static () => Current.Value is { } recorder ? new() { ContractResolver = recorder } : null!;

    public SavedForms() => Current.Value = this;

    public HashSet<Type> Types { get; } = [];

    public override JsonContract ResolveContract(Type type)
    {
        if (type.Namespace?.StartsWith(nameof(Varnolo), StringComparison.Ordinal) == true) Types.Add(type);
        return base.ResolveContract(type);
    }

    public void Dispose() => Current.Value = null;
}
