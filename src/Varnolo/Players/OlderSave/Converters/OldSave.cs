using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Varnolo.Players.OlderSave.Converters;

/// <summary>The older generation's game state as a tree, and the player's profile inside it. Whatever nobody changes stays.</summary>
internal sealed class OldSave
{
    private readonly JObject _save;

    private OldSave(JObject save, JObject profile)
    {
        _save = save;
        Profile = profile;
    }

    public JObject Profile { get; }

    /// <summary>Not changed by converting: the next save writes the current one.</summary>
    public int Version => (int?)_save["version"] ?? 0;

    public string? PlayerId => (string?)_save["playerId"];

    public static OldSave Parse(string text)
    {
        var save = Read(text);
        var profile = (string?)save["playerProfile"];
        return new(save, string.IsNullOrEmpty(profile) ? [] : Read(profile));
    }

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

/// <summary>One step of the older generation's saves from a format to the next.</summary>
internal interface IConverter
{
    /// <summary>Whether the save needs the step.</summary>
    bool Viable(OldSave save);

    void Convert(OldSave save);
}
