using System.Diagnostics;
using System.Formats.Tar;
using System.IO.Compression;

namespace Release;

/// <summary>A file as it will be on a player's machine.</summary>
/// <param name="Path">The path with forward slashes, relative to the folder where the package is unpacked.</param>
/// <param name="Link">The target, if the file is a symbolic link.</param>
sealed record PackedFile(string Path, byte[] Content, bool IsProgram = false, string? Link = null);

/// <summary>The files of a package.</summary>
sealed record FileSet(IReadOnlyList<PackedFile> Files)
{
    private const UnixFileMode
        Readable = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.GroupRead | UnixFileMode.OtherRead,
        Runnable = Readable | UnixFileMode.UserExecute | UnixFileMode.GroupExecute | UnixFileMode.OtherExecute;

    /// <summary>The flag for a regular file in the upper half of a ZIP entry's attributes.</summary>
    private const int RegularFile = 0x8000;

    public long Size => Files.Sum(static file => (long)file.Content.Length);

    public static FileSet Of(string folder) => new([.. Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories)
        .Order(StringComparer.Ordinal)
        .Select(path => new PackedFile(
            System.IO.Path.GetRelativePath(folder, path).Replace('\\', '/'), File.ReadAllBytes(path),
            IsProgram: System.IO.Path.GetFileNameWithoutExtension(path) is "varnolo" or "varnolo-server"))]);

    /// <summary>Returns the same files inside a folder.</summary>
    public FileSet Below(string folder) => new([.. Files.Select(file => file with { Path = $"{folder}/{file.Path}" })]);

    public FileSet With(params ReadOnlySpan<PackedFile> more) => new([.. Files, .. more]);

    public FileSet With(FileSet more) => new([.. Files, .. more.Files]);

    public void WriteZip(string path)
    {
        using var zip = new ZipArchive(File.Create(path), ZipArchiveMode.Create);
        foreach (var file in Files)
        {
            var entry = zip.CreateEntry(file.Path, CompressionLevel.SmallestSize);
            entry.ExternalAttributes = (RegularFile | (int)(file.IsProgram ? Runnable : Readable)) << 16;
            using var content = entry.Open();
            content.Write(file.Content);
        }
    }

    /// <summary>Returns a TAR archive, compressed by the system's xz program.</summary>
    public byte[] ToTarXz()
    {
        using var xz = Process.Start(new ProcessStartInfo("xz", ["--threads=0", "-6", "--stdout"])
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
        })!;
        using var archive = new MemoryStream();
        var reading = xz.StandardOutput.BaseStream.CopyToAsync(archive);
        using (var tar = new TarWriter(xz.StandardInput.BaseStream, TarEntryFormat.Gnu))
        {
            foreach (var folder in Files.SelectMany(static file => Parents(file.Path)).Distinct().Order(StringComparer.Ordinal))
                tar.WriteEntry(new GnuTarEntry(TarEntryType.Directory, folder) { Mode = Runnable });
            foreach (var file in Files)
            {
                tar.WriteEntry(file.Link == null
                    ? new GnuTarEntry(TarEntryType.RegularFile, file.Path)
                    {
                        Mode = file.IsProgram ? Runnable : Readable,
                        DataStream = new MemoryStream(file.Content),
                    }
                    : new GnuTarEntry(TarEntryType.SymbolicLink, file.Path) { LinkName = file.Link });
            }
        }
        reading.Wait();
        xz.WaitForExit();
        return xz.ExitCode == 0 ? archive.ToArray() : throw new InvalidOperationException("[FileSet] xz could not compress the files");
    }

    /// <summary>Returns all folders above a file, each with a trailing slash.</summary>
    private static IEnumerable<string> Parents(string path)
    {
        for (var end = path.IndexOf('/'); end >= 0; end = path.IndexOf('/', end + 1)) yield return path[..(end + 1)];
    }
}
