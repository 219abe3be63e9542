using System.Collections.Concurrent;

namespace Stagix;

/// <summary>The file operations for stored data. Tests override them to simulate a crash between two operations, or a full disk.</summary>
public class Disk
{
    /// <summary>The disk of this machine. Long test runs replace it with one that kills the application between two operations.</summary>
    public static Disk Local { get; set; } = new();

    public virtual bool Has(string path) => File.Exists(path);

    public virtual string Read(string path) => File.ReadAllText(path);

    /// <summary>Writes a whole file and waits until it is on the disk.</summary>
    public virtual void Write(string path, string text) => DataFolder.Write(path, text);

    /// <summary>
    /// Replaces a file with a new one in a single step, so that the file always exists. If a backup path is given, the old file is moved there.
    /// </summary>
    public virtual void Swap(string fresh, string path, string? backup)
    {
        // Ignore errors when copying permissions. On many network drives, players may write files but not set their permissions, and on Windows every save
        // would fail.
        if (File.Exists(path)) File.Replace(fresh, path, backup, ignoreMetadataErrors: true);
        else File.Move(fresh, path);
    }

    public virtual void SetAside(string path) => DataFolder.SetAside(path);

    public virtual void Delete(string path) => File.Delete(path);
}

/// <summary>Keeps files only in memory, for an application without a data folder.</summary>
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
