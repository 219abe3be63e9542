using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Varnolo.Players.OlderSave.Converters;

/// <summary>
/// The older game state as a JSON tree that includes the player's profile. Everything that isn't changed is preserved.
/// </summary>
internal sealed class OldSave
{
    private readonly JObject _save;
    private JObject? _profile;

    private OldSave(JObject save, JObject? profile = null)
    {
        _save = save;
        _profile = profile;
    }

    /// <summary>The player's profile. Only parsed on demand, so that a damaged profile in a current save isn't reported as a failed conversion.</summary>
    public JObject Profile => _profile ??= (string?)_save["playerProfile"] is { Length: > 0 } text ? Read(text) : [];

    /// <summary>The version of the save. Converters don't change it, because the next save writes the current version.</summary>
    public int Version => (int?)_save["version"] ?? 0;

    public string? PlayerId => (string?)_save["playerId"];

    public static OldSave Parse(string text) => new(Read(text));

    public OldSave Copy() => new((JObject)_save.DeepClone(), (JObject)Profile.DeepClone());

    public string ToText()
    {
        if (Profile.HasValues) _save["playerProfile"] = Profile.ToString(Formatting.None);
        return _save.ToString(Formatting.None);
    }

    private static JObject Read(string text)
    {
        using var reader = new JsonTextReader(new StringReader(text)) { DateParseHandling = DateParseHandling.None };
        return JObject.Load(reader);
    }
}

/// <summary>Converts the older game state from one version of its format to the next.</summary>
internal interface IConverter
{
    /// <summary>Whether the save needs this conversion.</summary>
    bool Viable(OldSave save);

    void Convert(OldSave save);
}
