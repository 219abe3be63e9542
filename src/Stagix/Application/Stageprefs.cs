using System.Globalization;
using Newtonsoft.Json;

namespace Stagix;

/// <summary>
/// Small values stored by name between runs. They are written when <see cref="Save"/> is called, and by the stage whenever
/// the player switches away or quits.
/// </summary>
public sealed class Stageprefs
{
    private readonly GuardedFile? _file;
    private readonly Dictionary<string, string> _values = [];
    private bool _isChanged;

    /// <param name="path">The file, or null to keep the values only in memory.</param>
    public Stageprefs(string? path = null)
    {
        if (path == null) return;
        _file = new(path, static text => Read(text) != null, mayBeDeleted: true);
        var stored = _file.Read();
        if (stored.Text != null) _values = Read(stored.Text)!;
        // Save restored values again, so that they have a backup of their own.
        _isChanged = stored.State == StoredState.Restored;
    }

    /// <summary>Returns the preferences in an application's data folder. Without a folder they are kept only in memory.</summary>
    public static Stageprefs In(string? dataFolder) => new(dataFolder == null ? null : Path.Combine(dataFolder, "preferences.json"));

    public bool Has(string key) => _values.ContainsKey(key);

    public string GetString(string key, string fallback = "") => _values.GetValueOrDefault(key, fallback);

    public int GetInt(string key, int fallback = 0) =>
        int.TryParse(GetString(key), NumberStyles.Integer, CultureInfo.InvariantCulture, out var value) ? value : fallback;

    public float GetFloat(string key, float fallback = 0) =>
        float.TryParse(GetString(key), NumberStyles.Float, CultureInfo.InvariantCulture, out var value) ? value : fallback;

    public void Set(string key, string value)
    {
        if (_values.TryGetValue(key, out var before) && before == value) return;
        _values[key] = value;
        _isChanged = true;
    }

    public void Set(string key, int value) => Set(key, value.ToString(CultureInfo.InvariantCulture));

    public void Set(string key, float value) => Set(key, value.ToString("R", CultureInfo.InvariantCulture));

    public void Delete(string key) => _isChanged |= _values.Remove(key);

    public void DeleteAll()
    {
        _isChanged |= _values.Count > 0;
        _values.Clear();
    }

    public void Save()
    {
        if (!_isChanged || _file == null) return;
        // If the file was locked at startup but can be read now, don't overwrite it with values that were set without knowing its content. The next start will
        // read it.
        if (_file.IsUnreadable && _file.Read().State == StoredState.Intact) return;
        try
        {
            _file.Write(JsonConvert.SerializeObject(_values, Formatting.Indented));
            _isChanged = false;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Error($"[Stageprefs] Could not write the preferences: {exception.Message}");
        }
    }

    private static Dictionary<string, string>? Read(string text)
    {
        try
        {
            return JsonConvert.DeserializeObject<Dictionary<string, string>>(text);
        }
        catch (JsonException)
        {
            return null;
        }
    }
}
