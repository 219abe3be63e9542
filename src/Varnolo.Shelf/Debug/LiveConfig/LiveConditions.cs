using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Stagix;
using Varnolo.Core.Files;
using Varnolo.Core.Utilities;
using Varnolo.Settings;
using Varnolo.Tracking;

namespace Varnolo.Debug.LiveConfig;

/// <summary>Modifies JSON documents before they are deserialised. A second pass runs when all documents have been parsed.</summary>
internal abstract class JsonParser
{
    /// <summary>Returns the document with this parser's changes.</summary>
    public abstract string Parse(string text);

    /// <summary>Called when <see cref="Parse"/> has seen all documents. Returns the document with further changes.</summary>
    public virtual string PostParse(string text) => text;

    public static void ParseList(IReadOnlyList<JsonParser> parsers, IList<string> texts)
    {
        for (var i = 0; i < texts.Count; i++) texts[i] = parsers.Aggregate(texts[i], static (text, parser) => parser.Parse(text));
        for (var i = 0; i < texts.Count; i++) texts[i] = parsers.Aggregate(texts[i], static (text, parser) => parser.PostParse(text));
    }
}

/// <summary>
/// A condition for applying part of a document to this player and machine. A document contains, for example,
/// <c>"conditions": { "platforms": ["Linux"], "randomUserPercentChance": 50 }</c>, which <see cref="LiveConditionParser"/> replaces with
/// <c>"conditions": { "conditionId": "k3x…" }</c>. The ID refers to the resolvers that evaluate the condition.
/// </summary>
internal sealed record LiveCondition([property: JsonProperty("conditionId")] string ConditionId = "")
{
    internal static readonly List<LiveConditionResolver.Set> LiveConditionResolverSets = [];

    /// <summary>Whether the condition is met. Conditions without resolvers always are.</summary>
    [JsonIgnore] public bool IsValid =>
        ConditionId == "" || LiveConditionResolverSets.Where(set => set.ConditionId == ConditionId).All(static set => set.IsValid);
}

/// <summary>Evaluates part of a condition, such as the platforms. Its public fields are filled from the condition's keys with the same names.</summary>
internal abstract class LiveConditionResolver
{
    /// <summary>The resolvers of one condition. The condition is met if all of them are valid.</summary>
    public sealed record Set(string ConditionId, IReadOnlyList<LiveConditionResolver> LiveConditionResolvers)
    {
        public bool IsValid => LiveConditionResolvers.All(static resolver => resolver.IsValid());

        /// <summary>Copies every template that has a field for one of the condition's keys, and fills in the values.</summary>
        internal static Set Make(JObject condition, IEnumerable<LiveConditionResolver> templates)
        {
            var id = CoreU.RandomString(10);
            string[] keys = [.. condition.Properties().Select(static property => property.Name)];
            var resolvers = new List<LiveConditionResolver>();
            foreach (var template in templates)
            {
                if (!template.ShouldParse(keys)) continue;
                var resolver = (LiveConditionResolver)template.MemberwiseClone();
                JsonConvert.PopulateObject(condition.ToString(), resolver);
                resolver.ConditionId = id;
                resolver.OnValuesLoaded();
                resolvers.Add(resolver);
            }
            return new(id, resolvers);
        }
    }

    protected string ConditionId { get; private set; } = "";

    public bool IsValid() => OnIsValid();

    public bool ShouldParse(IEnumerable<string> keys) => keys.Intersect(GetType().GetFields().Select(static field => field.Name)).Any();

    protected abstract bool OnIsValid();

    /// <summary>Called when the fields have been filled.</summary>
    protected virtual void OnValuesLoaded() { }

    /// <summary>Called when all documents have been parsed.</summary>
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

/// <summary>
/// Random conditions. The session chance is drawn each time the documents are read, and the user chance only once per player.
/// Members of a weight group share one draw.
/// </summary>
internal sealed class RandomLiveConditionResolver : LiveConditionResolver
{
    /// <summary>The part of a group's total weight that belongs to one member.</summary>
    private readonly record struct WeightRange(float From, float To);

    /// <summary>One draw for a whole group. Each member has its own range of the total weight.</summary>
    private sealed class WeightGroupValue
    {
        private readonly float _roll = Random.Range(0f, 1f);
        private float _totalWeight;

        /// <summary>Adds a member, and returns its range.</summary>
        public WeightRange AddMember(float chance)
        {
            var from = _totalWeight;
            _totalWeight += chance;
            return new WeightRange(from, _totalWeight);
        }

        public bool IsDrawn(WeightRange range)
        {
            var position = _totalWeight * _roll;
            return position >= range.From && position <= range.To;
        }
    }

    private static readonly Dictionary<string, WeightGroupValue> RandomSessionWeights = [], RandomUserWeights = [];
    private static readonly Dictionary<string, bool> RandomSessionChanceValues = [];

    private WeightRange _sessionRange, _userRange;

    public float randomSessionChance = -1, randomSessionPercentChance = -1, randomUserChance = -1, randomUserPercentChance = -1;
    public string trackerValue = "", randomWeightGroup = "";

    private float SessionChance => randomSessionPercentChance >= 0 ? randomSessionPercentChance / 100 : randomSessionChance;

    private float UserChance => randomUserPercentChance >= 0 ? randomUserPercentChance / 100 : randomUserChance;

    private bool HasSessionChance => SessionChance >= 0;

    private bool HasUserChance => UserChance >= 0;

    /// <summary>The preference that stores the result of the user chance.</summary>
    private string Key => $"LiveConfigKey_{trackerValue}";

    protected override void OnValuesLoaded()
    {
        if (randomWeightGroup == "") return;
        if (HasSessionChance) _sessionRange = GetOrAddGroup(RandomSessionWeights).AddMember(SessionChance);
        if (HasUserChance) _userRange = GetOrAddGroup(RandomUserWeights).AddMember(UserChance);
    }

    protected internal override void OnModelsLoaded()
    {
        if (HasSessionChance && !RandomSessionChanceValues.ContainsKey(ConditionId))
            RandomSessionChanceValues[ConditionId] = Draw(SessionChance, RandomSessionWeights, _sessionRange);
        if (HasUserChance && !Stage.Current.Prefs.Has(Key))
        {
            var isDrawn = Draw(UserChance, RandomUserWeights, _userRange);
            Stage.Current.Prefs.Set(Key, $"{isDrawn}");
        }
    }

    protected override bool OnIsValid()
    {
        if (HasSessionChance && !RandomSessionChanceValues[ConditionId]) return false;
        return !HasUserChance || bool.Parse(Stage.Current.Prefs.GetString(Key));
    }

    /// <summary>Draws with the given chance or, if there is a weight group, returns whether this member is the one that its group has drawn.</summary>
    private bool Draw(float chance, Dictionary<string, WeightGroupValue> groups, WeightRange range) =>
        randomWeightGroup == "" ? CoreU.RawRoll(chance) : GetOrAddGroup(groups).IsDrawn(range);

    private WeightGroupValue GetOrAddGroup(Dictionary<string, WeightGroupValue> groups)
    {
        if (groups.TryGetValue(randomWeightGroup, out var group)) return group;
        var newGroup = new WeightGroupValue();
        groups.Add(randomWeightGroup, newGroup);
        return newGroup;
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
        // This runs again for each document, but resolvers keep what they have drawn.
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
