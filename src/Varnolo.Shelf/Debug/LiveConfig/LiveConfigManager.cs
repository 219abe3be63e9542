using Newtonsoft.Json;
using Stagix;

namespace Varnolo.Debug.LiveConfig;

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

    /// <summary>The targets with the JSON of their original states.</summary>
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
            var waitsForNextStart = configSet.GetConfigurable(value.Name)?.WaitsForNextStart == true;
            if (!waitsForNextStart) Activate(value);
            _receivedValues.Add(value);
        }
        Stage.Prefs.Set(SavedValuesKey, JsonConvert.SerializeObject(new Saved(_receivedValues)));
        Log.Info($"Activated {values.Count} Live Configs");
    }

    protected override void Awake() => StoreOriginalStates();

    protected override void OnDestroy() => RestoreOriginalStates();

    /// <summary>Stores the state of targets that aren't on the stage, because these outlive this component.</summary>
    private void StoreOriginalStates()
    {
        foreach (var target in configSet.GetAllConfigurables().SelectMany(static configurable => configurable.Targets))
        {
            var asset = target.GeneralObject.Asset;
            if (asset is null or Stageobject) continue;
            _originalStates.TryAdd(asset, JsonConvert.SerializeObject(asset));
        }
    }

    private void RestoreOriginalStates()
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
