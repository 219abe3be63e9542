using System.Globalization;
using System.Reflection;
using System.Text;
using Newtonsoft.Json;
using Stagix;

namespace Varnolo.Debug.Essentials;

/// <summary>
/// Lets an environment variable override a field of a <see cref="JsonStageasset"/>. <c>[EnvironmentOverride("game")] int retries</c> reads "game.retries" or,
/// if that doesn't exist, "game.Varnolo.retries".
/// </summary>
/// <param name="variableName">The part of the name after the namespace, if it isn't the field's name.</param>
[AttributeUsage(AttributeTargets.Field)]
internal sealed class EnvironmentOverrideAttribute(string? nameSpace, string? variableName = null) : Attribute
{
    public string? NameSpace { get; } = string.IsNullOrEmpty(nameSpace) ? null : nameSpace;
    public string? VariableName { get; } = variableName;
}

/// <summary>An asset whose fields are stored in a JSON file beside the program. Environment variables override the file.</summary>
internal abstract class JsonStageasset : Stageasset
{
    private const string Product = "Varnolo";

    [JsonIgnore] public string Name { get; set; } = "";

    [JsonIgnore] public bool BusyLoading { get; private set; }

    private string FilePath => System.IO.Path.Combine(StreamingAssets.Folder, "Stageassets", $"{Name}.json");

    /// <summary>Loads the file and applies the environment variables before it returns. If there is no file, changes nothing.</summary>
    public void LoadJsonSync()
    {
        if (!File.Exists(FilePath))
        {
            Log.Warning($"[JsonStageasset] failed to find file at: {FilePath} This could be because the JsonStageaset was generated at runtime. Skipping load.");
            return;
        }
        Read(File.ReadAllBytes(FilePath));
    }

    /// <summary>Loads the file in the background. Applies the environment variables even if the file is missing or invalid.</summary>
    public async Task LoadJson()
    {
        BusyLoading = true;
        try
        {
            Read(await File.ReadAllBytesAsync(FilePath));
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException or JsonException)
        {
            Log.Error($"[JsonStageasset] Failed to load: {failure.Message}");
            CheckForOverrides(this);
        }
        finally
        {
            BusyLoading = false;
        }
    }

    public static void SaveJson(JsonStageasset asset)
    {
        Directory.CreateDirectory(System.IO.Path.GetDirectoryName(asset.FilePath)!);
        File.WriteAllText(asset.FilePath, JsonConvert.SerializeObject(asset, Formatting.Indented), new UTF8Encoding(encoderShouldEmitUTF8Identifier: true));
    }

    /// <summary>Sets all fields for which there is an environment variable.</summary>
    public static void CheckForOverrides(Stageasset asset)
    {
        foreach (var field in asset.GetType().GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic))
        {
            var overrideAttribute = field.GetCustomAttribute<EnvironmentOverrideAttribute>();
            if (overrideAttribute == null) continue;
            var name = string.IsNullOrEmpty(overrideAttribute.VariableName) ? field.Name : overrideAttribute.VariableName;
            var value = FindVariable(overrideAttribute.NameSpace, name);
            if (value != null) field.SetValue(asset, Convert.ChangeType(value, field.FieldType, CultureInfo.InvariantCulture));
        }
    }

    private static string? FindVariable(string? nameSpace, string name) =>
        Environment.GetEnvironmentVariable($"{nameSpace}.{name}") ?? Environment.GetEnvironmentVariable($"{nameSpace}.{Product}.{name}");

    /// <summary>Reads a file with or without a byte order mark.</summary>
    internal void Read(ReadOnlySpan<byte> file)
    {
        var byteOrderMark = Encoding.UTF8.Preamble;
        var json = file.StartsWith(byteOrderMark) ? file[byteOrderMark.Length..] : file;
        JsonConvert.PopulateObject(Encoding.UTF8.GetString(json), this);
        CheckForOverrides(this);
    }
}
