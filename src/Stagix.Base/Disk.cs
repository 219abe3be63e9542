using System.Collections.Concurrent;

namespace Stagix;

/// <summary>
/// The single steps by which stored files change. Whoever derives from it stands between two of them: a test that ends
/// the application there, or fills the disk.
/// </summary>
public class Disk
{
    /// <summary>The disk of this machine. A long run puts one in its place that ends the application between two steps.</summary>
    public static Disk Local { get; set; } = new();

    public virtual bool Has(string path) => File.Exists(path);

    public virtual string Read(string path) => File.ReadAllText(path);

    /// <summary>Writes a file whole and waits until the disk holds it.</summary>
    public virtual void Write(string path, string text) => DataFolder.Write(path, text);

    /// <summary>
    /// Puts a fresh file in the place of another at once; there is no moment without a file. The one that was there
    /// becomes the backup, if a name for it is given.
    /// </summary>
    public virtual void Swap(string fresh, string path, string? backup)
    {
        // On many network drives players may write files, but not say who else may. On Windows, each save would fail there.
        if (File.Exists(path)) File.Replace(fresh, path, backup, ignoreMetadataErrors: true);
        else File.Move(fresh, path);
    }

    public virtual void SetAside(string path) => DataFolder.SetAside(path);

    public virtual void Delete(string path) => File.Delete(path);
}

/// <summary>Forgets everything at the end, for an application without a data folder.</summary>
public sealed class MemoryDisk : Disk
{
    private readonly ConcurrentDictionary<string, string> _files = [];

    public override bool Has(string path) => _files.ContainsKey(path);

    public override string Read(string path) => _files.TryGetValue(path, out var text) ? text : throw new FileNotFoundException(path);

    public override void Write(string path, string text) => _files[path] = text;

    public override void Swap(string fresh, string path, string? backup)
    {
        if (backup != null && _files.TryGetValue(path, out var before)) _files[backup] = before;
        _files[path] = Read(fresh);
        Delete(fresh);
    }

    public override void SetAside(string path)
    {
        if (_files.TryRemove(path, out var text)) _files[path + ".corrupt"] = text;
    }

    public override void Delete(string path) => _files.TryRemove(path, out _);
}
