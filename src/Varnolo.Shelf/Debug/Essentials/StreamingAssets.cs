using SkiaSharp;

namespace Varnolo.Debug.Essentials;

/// <summary>The folder for files that ship with the program and can be edited after installation.</summary>
internal static class StreamingAssets
{
    public static string Folder => Path.Combine(AppContext.BaseDirectory, "StreamingAssets");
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
