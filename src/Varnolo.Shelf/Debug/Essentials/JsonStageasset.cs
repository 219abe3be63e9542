using System.Globalization;
using System.Reflection;
using System.Text;
using Newtonsoft.Json;
using SkiaSharp;
using Stagix;

namespace Varnolo.Debug.Essentials;

/// <summary>
/// Allows an environment variable to override the field's value. For the namespace "game" and the field "retries", it is "game.retries" or, if that doesn't
/// exist, "game.Varnolo.retries".
/// </summary>
/// <param name="variableName">The variable's name without the namespace, if it isn't the field's name.</param>
[AttributeUsage(AttributeTargets.Field)]
internal sealed class EnvironmentOverrideAttribute(string? nameSpace, string? variableName = null) : Attribute
{
    public string? NameSpace { get; } = string.IsNullOrEmpty(nameSpace) ? null : nameSpace;
    public string? VariableName { get; } = variableName;
}

/// <summary>The folder for files that ship with the program and can be edited after installation.</summary>
internal static class StreamingAssets
{
    public static string Folder => Path.Combine(AppContext.BaseDirectory, "StreamingAssets");
}

/// <summary>An asset whose fields are stored in a JSON file beside the program. Environment variables override the file.</summary>
internal abstract class JsonStageasset : Stageasset
{
    private const string Product = "Varnolo";

    [JsonIgnore] public string Name { get; set; } = "";

    [JsonIgnore] public bool BusyLoading { get; private set; }

    private string FilePath => System.IO.Path.Combine(StreamingAssets.Folder, "Stageassets", $"{Name}.json");

    /// <summary>
    /// Loads the file, and then applies the environment variables. Fields in neither keep their values. If there is no file, nothing changes at all.
    /// </summary>
    public void LoadJsonSync()
    {
        if (!File.Exists(FilePath))
        {
            Log.Warning($"[JsonStageasset] failed to find file at: {FilePath} This could be because the JsonStageaset was generated at runtime. Skipping load.");
            return;
        }
        Read(File.ReadAllBytes(FilePath));
    }

    /// <summary>
    /// Like <see cref="LoadJsonSync"/>, but applies the environment variables even if the file is missing or invalid.
    /// </summary>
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
            if (field.GetCustomAttribute<EnvironmentOverrideAttribute>() is not { } overrideAttribute) continue;
            var name = string.IsNullOrEmpty(overrideAttribute.VariableName) ? field.Name : overrideAttribute.VariableName;
            var value = Environment.GetEnvironmentVariable($"{overrideAttribute.NameSpace}.{name}")
                ?? Environment.GetEnvironmentVariable($"{overrideAttribute.NameSpace}.{Product}.{name}");
            if (value != null) field.SetValue(asset, Convert.ChangeType(value, field.FieldType, CultureInfo.InvariantCulture));
        }
    }

    /// <summary>Reads a file with or without a byte order mark.</summary>
    internal void Read(ReadOnlySpan<byte> file)
    {
        var byteOrderMark = Encoding.UTF8.Preamble;
        var json = file.StartsWith(byteOrderMark) ? file[byteOrderMark.Length..] : file;
        JsonConvert.PopulateObject(Encoding.UTF8.GetString(json), this);
        CheckForOverrides(this);
    }
}

/// <summary>Reads and writes small text files in the <see cref="StreamingAssets"/> folder, such as a tool's own log.</summary>
internal static class StreamingAssetsTextFile
{
    public static void Append(string fileName, string text) => Try(nameof(Append), fileName, path =>
    {
        Directory.CreateDirectory(StreamingAssets.Folder);
        File.AppendAllText(path, $"{text}\n");
    });

    public static string[] GetLines(string fileName)
    {
        string[] lines = [];
        Try(nameof(GetLines), fileName, path => lines = File.Exists(path) ? File.ReadAllLines(path) : []);
        return lines;
    }

    public static void Clear(string fileName) => Try(nameof(Clear), fileName, File.Delete);

    private static void Try(string operation, string fileName, Action<string> work)
    {
        try
        {
            work(Path.Combine(StreamingAssets.Folder, fileName));
        }
        catch (Exception failure)
        {
            Log.Warning($"[LogFile] {operation} failed: {failure.GetType().Name}: {failure.Message}");
        }
    }
}

/// <summary>All images in the <see cref="StreamingAssets"/> folder, by file name.</summary>
internal static class ImageResources
{
    private static readonly Dictionary<string, SKImage> Images = [];

    public static void BuildDictionary()
    {
        Log.Info("[ImageResources] build dictionary");
        Images.Clear();
        if (!Directory.Exists(StreamingAssets.Folder)) return;
        Add("*.jpg");
        Add("*.png");
    }

    public static SKImage? GetTexture(string name) => Images.GetValueOrDefault(name);

    private static void Add(string pattern)
    {
        foreach (var path in Directory.EnumerateFiles(StreamingAssets.Folder, pattern, SearchOption.AllDirectories))
        {
            var isScreenshot = path.Contains("screenshot.jpg", StringComparison.OrdinalIgnoreCase);
            if (!isScreenshot) Images.Add(Path.GetFileName(path), SKImage.FromEncodedData(path));
        }
    }
}
