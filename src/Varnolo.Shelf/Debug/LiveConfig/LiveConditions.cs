using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Stagix;
using Varnolo.Core.Files;
using Varnolo.Core.Utilities;
using Varnolo.Settings;
using Varnolo.Tracking;

namespace Varnolo.Debug.LiveConfig;

// Conditions are evaluated in four steps:
// 1. A document contains "conditions": { "platforms": ["Linux"], "randomUserPercentChance": 50 }.
// 2. LiveConditionParser creates a resolver for each part: an AppLiveConditionResolver for the platforms, and a RandomLiveConditionResolver for the chance.
// 3. It stores them as a set with a random ID, and replaces the condition in the document with { "conditionId": "k3x…" }.
// 4. When the document is deserialised, that becomes a LiveCondition. It is valid if all resolvers of its set are.

/// <summary>Decides whether part of a document applies to this player and machine.</summary>
internal sealed record LiveCondition([property: JsonProperty("conditionId")] string ConditionId = "")
{
    /// <summary>The resolvers of the conditions in all documents. A condition finds its own ones by the ID.</summary>
    internal static readonly List<LiveConditionResolver.Set> LiveConditionResolverSets = [];

    /// <summary>Whether the condition is met. Conditions without resolvers always are.</summary>
    [JsonIgnore] public bool IsValid =>
        ConditionId == "" || LiveConditionResolverSets.Where(set => set.ConditionId == ConditionId).All(static set => set.IsValid);
}

/// <summary>Evaluates part of a condition, such as the platforms. Its public fields have the names of the keys that it reads.</summary>
internal abstract class LiveConditionResolver
{
    /// <summary>The resolvers of one condition. The condition is met if all of them are valid.</summary>
    public sealed record Set(string ConditionId, IReadOnlyList<LiveConditionResolver> LiveConditionResolvers)
    {
        public bool IsValid => LiveConditionResolvers.All(static resolver => resolver.IsValid());

        /// <summary>Creates the resolvers for a condition.</summary>
        /// <param name="templates">One resolver of each type. Only those that read at least one key of the condition are needed.</param>
        internal static Set Make(JObject condition, IEnumerable<LiveConditionResolver> templates)
        {
            var id = CoreU.RandomString(10);
            string[] keys = [.. condition.Properties().Select(static property => property.Name)];
            var neededTemplates = templates.Where(template => template.ShouldParse(keys));
            var resolvers = neededTemplates.Select(template => template.CopyFor(condition, id));
            return new Set(id, [.. resolvers]);
        }
    }

    protected string ConditionId { get; private set; } = "";

    /// <summary>Whether this part of the condition is met.</summary>
    public bool IsValid() => OnIsValid();

    /// <summary>Whether this resolver reads any of the keys.</summary>
    public bool ShouldParse(IEnumerable<string> keys)
    {
        var ownKeys = GetType().GetFields().Select(static field => field.Name);
        return ownKeys.Intersect(keys).Any();
    }

    /// <summary>Returns a copy of this resolver, with its fields filled from a condition.</summary>
    private LiveConditionResolver CopyFor(JObject condition, string conditionId)
    {
        var copy = (LiveConditionResolver)MemberwiseClone();
        JsonConvert.PopulateObject(condition.ToString(), copy);
        copy.ConditionId = conditionId;
        copy.OnValuesLoaded();
        return copy;
    }

    protected abstract bool OnIsValid();

    /// <summary>Called when the fields have been filled.</summary>
    protected virtual void OnValuesLoaded() { }

    /// <summary>Called when all documents have been parsed, once for each of them. Only the first call may have an effect.</summary>
    protected internal virtual void OnModelsLoaded() { }
}

#pragma warning disable CA1051, SA1307 // The field names are the keys in the documents.

/// <summary>Checks the platform, and the minimum and maximum version of the game.</summary>
internal sealed class AppLiveConditionResolver : LiveConditionResolver
{
    public List<string>? platforms;
    public string? minAppVersion, maxAppVersion;

    protected override bool OnIsValid()
    {
        if (platforms is { Count: > 0 } && !platforms.Contains(AdRevenue.Platform)) return false;
        if (!string.IsNullOrEmpty(minAppVersion) && !CoreU.IsVersionAboveMinVersion(BuildInfo.ApplicationVersion, minAppVersion)) return false;
        return string.IsNullOrEmpty(maxAppVersion) || CoreU.IsVersionBelowMaxVersion(BuildInfo.ApplicationVersion, maxAppVersion);
    }
}

#pragma warning restore CA1051, SA1307

/// <summary>
/// Replaces every object under "conditions" with a <see cref="LiveCondition"/>, which can be evaluated later. Disposing the parser
/// removes its conditions.
/// </summary>
internal sealed class LiveConditionParser(params LiveConditionResolver[] resolvers) : JsonParser, IDisposable
{
    private const string ConditionKey = "conditions";

    private readonly List<LiveConditionResolver> _resolvers = [.. resolvers];
    private readonly List<LiveConditionResolver.Set> _generatedSets = [];

    public void AddResolvers(params LiveConditionResolver[] additionalResolvers) => _resolvers.AddRange(additionalResolvers);

    public override string Parse(string text)
    {
        var document = JsonText.Read<JObject>(text);
        ReplaceConditions(document);
        // Resolvers can set preferences when their values are loaded.
        Stage.Current.Prefs.Save();
        return document.ToString(Formatting.None);
    }

    public override string PostParse(string text)
    {
        // All documents have been parsed by now, so the resolvers of all conditions are complete.
        foreach (var resolver in _generatedSets.SelectMany(static set => set.LiveConditionResolvers)) resolver.OnModelsLoaded();
        return text;
    }

    public void Dispose() => LiveCondition.LiveConditionResolverSets.RemoveAll(_generatedSets.Contains);

    /// <summary>Replaces all conditions in an object with references to their resolvers.</summary>
    private void ReplaceConditions(JObject document)
    {
        foreach (var property in document.Properties().ToArray())
        {
            if (property is { Name: ConditionKey, Value: JObject condition }) property.Value = JObject.FromObject(AddCondition(condition));
            else if (property.Value is JObject inner) ReplaceConditions(inner);
            else if (property.Value is JArray list)
            {
                foreach (var element in list.OfType<JObject>()) ReplaceConditions(element);
            }
        }
    }

    /// <summary>Registers the resolvers of a condition, and returns a reference to them.</summary>
    private LiveCondition AddCondition(JObject condition)
    {
        var set = LiveConditionResolver.Set.Make(condition, _resolvers);
        _generatedSets.Add(set);
        LiveCondition.LiveConditionResolverSets.Add(set);
        return new LiveCondition(set.ConditionId);
    }
}
