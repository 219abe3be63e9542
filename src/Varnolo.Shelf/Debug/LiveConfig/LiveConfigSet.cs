using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Varnolo.Core.Files;
using Varnolo.Core.Utilities;
using Varnolo.Debug.Values;

namespace Varnolo.Debug.LiveConfig;

/// <summary>Marks the types of configurables whose values are JSON objects. Only a hint for readers: nothing checks it.</summary>
internal interface IJson;

/// <summary>The game's <see cref="Ui.Toolkit.Values.CurveValueScaler"/>, marked as a type whose values are JSON objects.</summary>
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

        /// <summary>Whether new values are only saved, and take effect at the next start of the game.</summary>
        public bool WaitsForNextStart { get; init; }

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

    /// <summary>A group of related configurables. Groups can be nested, but are stored in a flat list, so each one has the ID of its parent.</summary>
    public sealed class ConfigurableGroup(string name = "Configurables", ConfigurableGroup? parent = null)
    {
        public string Name { get; } = name;

        public string Id { get; } = CoreU.RandomString(10);

        public string ParentId { get; } = parent?.Id ?? "";

        public List<Configurable> Configurables { get; } = [];
    }

    public string Name { get; } = name;

    /// <summary>All groups, beginning with the root group.</summary>
    public List<ConfigurableGroup> ConfigurableGroups { get; } = [new()];

    /// <summary>The outermost group, which contains all others.</summary>
    public ConfigurableGroup Parent => ConfigurableGroups[0];

    public Configurable? GetConfigurable(string name) => GetAllConfigurables().FirstOrDefault(configurable => configurable.Name == name);

    /// <summary>Whether a new value is only saved, and takes effect at the next start of the game.</summary>
    public bool IsVolatile(string name) => GetConfigurable(name)?.WaitsForNextStart == true;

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
