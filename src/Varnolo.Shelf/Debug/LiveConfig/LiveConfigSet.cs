using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Stagix;
using Varnolo.Core.Files;
using Varnolo.Core.Utilities;
using Varnolo.Debug.Values;

namespace Varnolo.Debug.LiveConfig;

/// <summary>Tells authors of a configuration that values of this type are written as JSON objects.</summary>
internal interface IJson;

/// <summary>A curve whose values are given as a JSON object.</summary>
internal sealed class CurveValueScaler : Ui.Toolkit.Values.CurveValueScaler, IJson;

/// <summary>A value, and the name of the <see cref="LiveConfigSet.Configurable"/> that receives it.</summary>
internal sealed record ConfigurableValue<T>(T Value, string Configurable);

/// <summary>A set of named values, each written to one or more members.</summary>
internal sealed class LiveConfigSet(string name)
{
    /// <summary>A named value, and the members to which it is written.</summary>
    public sealed class Configurable(string name, Type type, params GeneralObjectPath[] targets)
    {
        public string Name { get; } = name;

        public IReadOnlyList<GeneralObjectPath> Targets { get; } = targets;

        /// <summary>Whether new values wait for the next start of the game.</summary>
        public bool IsVolatile { get; init; }

        /// <summary>Parses a value and writes it to every target.</summary>
        public void ApplyConfigValue(string text)
        {
            var value = Parse(text);
            foreach (var target in Targets) target.Set(value);
        }

        /// <summary>Returns the value in the configurable's type. Lists and objects stay text.</summary>
        private object Parse(string text)
        {
            var token = JsonText.Read<JToken>(text);
            if (token is JArray or JObject) return text;
            var value = ((JValue)token).Value ?? throw new FormatException($"Live Config {Name} has received no value");
            return Convert(value);
        }

        private object Convert(object value)
        {
            try
            {
                return type.IsInstanceOfType(value) ? value : System.Convert.ChangeType(value, type, CultureInfo.InvariantCulture);
            }
            catch (InvalidCastException)
            {
                throw new InvalidCastException($"Live Config {Name} has received value '{value}' of type {value.GetType()}, expected type is {type}");
            }
        }
    }

    /// <summary>A group of related configurables. Groups can be nested.</summary>
    public sealed class ConfigurableGroup(string name = "Configurables", ConfigurableGroup? parent = null)
    {
        public string Name { get; } = name;

        public string Id { get; } = CoreU.RandomString(10);

        public string ParentId { get; } = parent?.Id ?? "";

        public List<Configurable> Configurables { get; } = [];
    }

    public string Name { get; } = name;

    /// <summary>All groups. The first one contains the others, which refer to their parent by its ID.</summary>
    public List<ConfigurableGroup> ConfigurableGroups { get; } = [new()];

    /// <summary>The root group, which contains all others.</summary>
    public ConfigurableGroup Parent => ConfigurableGroups[0];

    public Configurable? GetConfigurable(string name) => GetAllConfigurables().FirstOrDefault(configurable => configurable.Name == name);

    /// <summary>Whether new values of this configurable wait for the next start of the game.</summary>
    public bool IsVolatile(string name) => GetConfigurable(name)?.IsVolatile == true;

    public IEnumerable<Configurable> GetAllConfigurables() => ConfigurableGroups.SelectMany(static group => group.Configurables).Distinct();

    /// <summary>Returns the configurables of a group and of all groups within it.</summary>
    public IEnumerable<Configurable> GetAllConfigurables(ConfigurableGroup group) =>
        group.Configurables.Concat(GetSubConfigurableGroups(group).SelectMany(GetAllConfigurables)).Distinct();

    public IEnumerable<ConfigurableGroup> GetSubConfigurableGroups(ConfigurableGroup group) => ConfigurableGroups.Where(other => other.ParentId == group.Id);

    /// <summary>Returns the group that directly contains this one, or null for the root group.</summary>
    public ConfigurableGroup? GetParent(ConfigurableGroup group) => ConfigurableGroups.Find(other => other.Id == group.ParentId);

    /// <summary>Returns all groups that contain this one, outermost first.</summary>
    public IEnumerable<ConfigurableGroup> GetParents(ConfigurableGroup group) => GetParent(group) is { } parent ? [.. GetParents(parent), parent] : [];

    public void ApplyLiveConfig(string name, string text)
    {
        Log.Info($"Activated {name}  to {text}");
        if (GetConfigurable(name) is { } configurable) configurable.ApplyConfigValue(text);
        else Log.Error($"No configurable '{name}' in LiveConfigSet '{Name}'");
    }
}

/// <summary>Receives values from a provider, writes them to their targets, and saves them for the next start.</summary>
internal abstract class LiveConfigManager(LiveConfigSet configSet) : Stagelet
{
    /// <summary>A value as it was received, with information that its provider needs later.</summary>
    [method: JsonConstructor]
    public sealed record ActivationValue(
        [property: JsonProperty("name")] string Name,
        [property: JsonProperty("value")] string Value,
        [property: JsonProperty("providerInfoJson")] string ProviderInfoJson = "")
    {
        public ActivationValue(string name, string value, object providerInfo) : this(name, value, JsonConvert.SerializeObject(providerInfo)) { }

        public T? GetProviderInfo<T>() => JsonConvert.DeserializeObject<T>(ProviderInfoJson);
    }

    private sealed record Saved([property: JsonProperty("activationValues")] List<ActivationValue> ActivationValues);

    private const string SavedValuesKey = "LiveConfig_SavedValues";

    /// <summary>The original state of every object that values are written to, as JSON.</summary>
    private readonly Dictionary<object, string> _originalStates = new(ReferenceEqualityComparer.Instance);

    /// <summary>All values of this session, including those that are only applied at the next start.</summary>
    private readonly List<ActivationValue> _receivedValues = [];

    public static LiveConfigManager? Instance => Stage.Current.Scenes.FindFirst<LiveConfigManager>();

    /// <summary>The values that have been applied since the start.</summary>
    public List<ActivationValue> ActiveActivationValueSet { get; } = [];

    /// <summary>Applies the values that the previous session received.</summary>
    public void ActivateSavedValues()
    {
        if (Stage.Prefs.GetString(SavedValuesKey) is not { Length: > 0 } text) return;
        foreach (var value in JsonConvert.DeserializeObject<Saved>(text)?.ActivationValues ?? []) Activate(value);
    }

    public void ClearSavedLiveConfigValues()
    {
        Stage.Prefs.Delete(SavedValuesKey);
        Log.Info("Saved Live Configs Deleted");
    }

    /// <summary>
    /// Applies new values, and saves all values of this session. If one of them can't be applied, the others still are.
    /// </summary>
    protected void ApplyValues(IReadOnlyCollection<ActivationValue> values)
    {
        foreach (var value in values)
        {
            var waitsForNextStart = configSet.IsVolatile(value.Name);
            if (!waitsForNextStart) Activate(value);
            _receivedValues.Add(value);
        }
        Stage.Prefs.Set(SavedValuesKey, JsonConvert.SerializeObject(new Saved(_receivedValues)));
        Log.Info($"Activated {values.Count} Live Configs");
    }

    /// <summary>Records the original values of objects that outlive this component, so that they can be restored.</summary>
    protected override void Awake()
    {
        foreach (var target in configSet.GetAllConfigurables().SelectMany(static configurable => configurable.Targets))
        {
            var asset = target.GeneralObject.Asset;
            if (asset is null or Stageobject) continue;
            _originalStates.TryAdd(asset, JsonConvert.SerializeObject(asset));
        }
    }

    protected override void OnDestroy()
    {
        // Otherwise the original elements of lists would be added to the current ones.
        var replaceLists = new JsonSerializerSettings { ObjectCreationHandling = ObjectCreationHandling.Replace };
        foreach (var (asset, originalJson) in _originalStates) JsonConvert.PopulateObject(originalJson, asset, replaceLists);
    }

    private void Activate(ActivationValue value)
    {
        ActiveActivationValueSet.Add(value);
        try
        {
            configSet.ApplyLiveConfig(value.Name, value.Value);
        }
        catch (Exception failure)
        {
            Log.Exception(failure, $"[LiveConfigManager] Could not apply {value.Name}");
        }
    }
}
