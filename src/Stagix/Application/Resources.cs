using SkiaSharp;

namespace Stagix;

/// <summary>A data asset of the game, looked up by its path.</summary>
public abstract class Stageasset
{
    public string Path { get; internal set; } = "";
}

/// <summary>
/// The assets that ship with the application, looked up by path without extension. Text assets are files next to the program. All others are created in code
/// and registered under a path.
/// </summary>
public sealed class Resources(string? folder = null)
{
    private readonly string _folder = folder ?? System.IO.Path.Combine(AppContext.BaseDirectory, "Resources");
    private readonly Dictionary<string, object> _assets = [];
    private readonly HashSet<string> _missing = [];

    /// <summary>Shown in place of a missing picture. It is hard to overlook, and the game keeps running.</summary>
    public static readonly Sprite MissingSprite = new(PaintMissing);

    /// <summary>Played in place of a missing sound.</summary>
    public static readonly Sound MissingSound = new(seconds: .15f, static time => .3f * MathF.Sign(Wave.Sine(time, pitch: 220)));

    public void Add(string path, object asset)
    {
        _assets[path] = asset;
        if (asset is Stageasset named) named.Path = path;
    }

    public T? Find<T>(string path) where T : class => _assets.GetValueOrDefault(path) as T;

    /// <summary>Returns all assets of a type below a path.</summary>
    public IEnumerable<T> FindAll<T>(string pathPrefix = "") where T : class =>
        _assets.Where(asset => asset.Key.StartsWith(pathPrefix, StringComparison.Ordinal)).Select(static asset => asset.Value).OfType<T>();

    public Sprite Sprite(string path) => Find<Sprite>(path) ?? Missing(path, MissingSprite);

    public Sound Sound(string path) => Find<Sound>(path) ?? Missing(path, MissingSound);

    /// <summary>Returns the text of a shipped file, or null if the file doesn't exist.</summary>
    public string? Text(string path)
    {
        using var reader = Open(path);
        return reader?.ReadToEnd();
    }

    /// <summary>Like <see cref="Text"/>, for files too large to keep in memory as a whole.</summary>
    public StreamReader? Open(string path)
    {
        foreach (var extension in (ReadOnlySpan<string>)[".json", ".txt", ""])
        {
            var file = System.IO.Path.Combine(_folder, path + extension);
            if (File.Exists(file)) return File.OpenText(file);
        }
        return null;
    }

    internal static void PaintMissing(SKCanvas canvas, SKRect area)
    {
        using var paint = new SKPaint { Color = new(0xFF, 0x00, 0xC8) };
        canvas.DrawRect(area, paint);
        paint.Color = SKColors.Black;
        canvas.DrawRect(SKRect.Create(area.Width / 2, area.Height / 2), paint);
        canvas.DrawRect(SKRect.Create(area.MidX, area.MidY, area.Width / 2, area.Height / 2), paint);
    }

    /// <summary>Returns the placeholder, and logs the first request for each missing asset.</summary>
    private T Missing<T>(string path, T placeholder)
    {
        if (_missing.Add(path)) Log.Error($"[Resources] There is no {typeof(T).Name.ToLowerInvariant()} '{path}'");
        return placeholder;
    }
}
