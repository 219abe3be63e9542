using Stagix;

namespace Varnolo.Core.Files;

/// <summary>
/// The single steps by which stored files change. Whoever derives from it stands between two of them: a test that
/// ends the game there, or fills the disk.
/// </summary>
public class Disk
{
    public static readonly Disk Local = new();

    public bool Has(string path) => File.Exists(path);

    public string Read(string path) => File.ReadAllText(path);

    /// <summary>Writes a file whole and waits until the disk holds it.</summary>
    public void Write(string path, string text) => Take(() => DataFolder.Write(path, text));

    /// <summary>
    /// Puts a fresh file in the place of another at once; there is no moment without a file. The one that was there
    /// becomes the backup, if a name for it is given.
    /// </summary>
    public void Swap(string fresh, string path, string? backup) => Take(() =>
    {
        if (File.Exists(path)) File.Replace(fresh, path, backup);
        else File.Move(fresh, path);
    });

    public void SetAside(string path) => Take(() => DataFolder.SetAside(path));

    public void Delete(string path) => Take(() => File.Delete(path));

    protected virtual void Take(Action step) => step();
}
