namespace Stagix.Tests;

/// <summary>A folder that can simulate a full disk, and a crash after each file operation.</summary>
sealed class TestDisk : Disk, IDisposable
{
    private readonly string _root = Directory.CreateTempSubdirectory("stagix").FullName;
    private int _crashes;

    public TestDisk() => Directory.CreateDirectory(Folder);

    public string Folder => Path.Combine(_root, "data");

    public bool IsFull { get; set; }

    /// <summary>Simulates a crash after each file operation: called with the path of a copy of the folder as it was at that moment.</summary>
    public Action<string>? Crashed { get; set; }

    public string At(string name) => Path.Combine(Folder, name);

    public string[] Names => [.. Directory.GetFiles(Folder).Select(path => Path.GetFileName(path)!).Order(StringComparer.Ordinal)];

    public void Dispose() => Directory.Delete(_root, recursive: true);

    public override void Write(string path, string text) => ExecuteStep(() => base.Write(path, text));
    public override void Swap(string fresh, string path, string? backup) => ExecuteStep(() => base.Swap(fresh, path, backup));
    public override void SetAside(string path) => ExecuteStep(() => base.SetAside(path));
    public override void Delete(string path) => ExecuteStep(() => base.Delete(path));

    // Several files may change at once. The lock makes each copy a consistent snapshot.
    private void ExecuteStep(Action step)
    {
        lock (_root)
        {
            if (IsFull) throw new IOException("No space left on device");
            step();
            if (Crashed == null) return;
            var copy = Path.Combine(_root, $"crash{++_crashes}");
            Directory.CreateDirectory(copy);
            // Skips the cloud's database, which isn't written through this class.
            foreach (var file in Directory.GetFiles(Folder, "*.json*")) File.Copy(file, Path.Combine(copy, Path.GetFileName(file)));
            Crashed(copy);
        }
    }
}
