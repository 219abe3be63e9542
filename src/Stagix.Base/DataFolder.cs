using System.Text;

namespace Stagix;

/// <summary>Checks, copies and reserves the folder for the application's files.</summary>
public static class DataFolder
{
    /// <summary>
    /// The maximum size of a copied file, in bytes. Larger files don't belong to the application: the folder may be a whole disk that also contains films.
    /// </summary>
    private const long MaxFileBytes = 64 * 1024 * 1024;

    /// <summary>The error code for a locked file: a sharing violation on Windows, and EWOULDBLOCK on other systems.</summary>
    private static readonly int LockedError = OperatingSystem.IsWindows() ? unchecked((int)0x80070020) : OperatingSystem.IsMacOS() ? 35 : 11;

    /// <summary>Returns the usual folder for an application's files on this system. It may not exist yet.</summary>
    public static string Default(string application) => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), application);

    /// <summary>Creates the folder if necessary. Returns why it can't be written to, or null if it can.</summary>
    public static string? Check(string folder)
    {
        try
        {
            Directory.CreateDirectory(folder);
            // The file is deleted as it closes. Deleting it afterwards can fail on Windows, because a virus scanner may have opened it by then.
            const FileShare share = FileShare.ReadWrite | FileShare.Delete;
            new FileStream(Path.Combine(folder, ".probe"), FileMode.Create, FileAccess.Write, share, bufferSize: 0, FileOptions.DeleteOnClose).Dispose();
            // Make the files writable, because those restored from a backup are often read-only. Leave subfolders alone, as they may belong to something else.
            // A game that is already running may have deleted a temporary file in the meantime.
            foreach (var file in new DirectoryInfo(folder).EnumerateFiles())
                if (file is { Exists: true, IsReadOnly: true }) UnlockIfPossible(file);
            // Throws if the files belong to another user, for example the one who restored the folder. The player may then be able to add files but not to
            // change them.
            Claim(folder)?.Dispose();
            return null;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException or ArgumentException or NotSupportedException)
        {
            return exception.Message;
        }
    }

    /// <summary>
    /// Copies the readable files of a folder that isn't writable to a temporary folder, so that the application can continue with its data.
    /// The caller must pass the copy to <see cref="CloseTemporaryCopy"/> at the end. Returns null if the temporary folder can't be created.
    /// </summary>
    public static string? CreateTemporaryCopy(string folder)
    {
        string? copy = null;
        try
        {
            copy = Directory.CreateTempSubdirectory(Path.GetFileName(folder)).FullName;
            // Don't copy subfolders. The folder may be a whole disk, and they may belong to something else.
            if (Directory.Exists(folder)) Copy(folder, copy, SearchOption.TopDirectoryOnly, MaxFileBytes, LogFailure);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            LogFailure(exception);
        }
        return copy;

        void LogFailure(Exception exception) => Log.Warning($"[DataFolder] Could not copy all files from {folder}: {exception.Message}");
    }

    /// <summary>
    /// Deletes the copy made by <see cref="CreateTemporaryCopy"/>. If the original folder couldn't be created because the disk was full, first tries to store
    /// the copy in its place. An existing folder isn't changed.
    /// </summary>
    public static void CloseTemporaryCopy(string copy, string folder)
    {
        var newFolder = folder + ".new";
        try
        {
            if (Directory.Exists(folder)) return;
            Copy(copy, newFolder, SearchOption.AllDirectories, long.MaxValue);
            Directory.Move(newFolder, folder);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[DataFolder] Could not save the temporary copy as {folder}: {exception.Message}");
            if (Directory.Exists(newFolder)) Directory.Delete(newFolder, recursive: true);
        }
        finally
        {
            Directory.Delete(copy, recursive: true);
        }
    }

    /// <summary>
    /// Reserves a writable folder for this process until the returned object is disposed. Returns null if another process has
    /// reserved it: two games that save to the same folder would undo each other's progress.
    /// </summary>
    public static IDisposable? Claim(string folder)
    {
        try
        {
            return new FileStream(Path.Combine(folder, "in-use"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (IOException)
        {
            return null;
        }
    }

    /// <summary>
    /// Whether another program, such as a backup, has locked any of the application's JSON files. If the application started without reading them, it would
    /// later overwrite them. Files without a ".bak" copy don't count, because they may not belong to the application.
    /// </summary>
    public static bool HasLockedFiles(string folder) =>
        Directory.EnumerateFiles(folder, "*.json.bak").Any(static backup => IsLocked(Path.ChangeExtension(backup, null)));

    private static bool IsLocked(string path)
    {
        try
        {
            File.OpenRead(path).Dispose();
            return false;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            // Other errors, such as those for a missing file or a damaged disk, may be permanent.
            return exception.HResult == LockedError;
        }
    }

    /// <summary>Writes a file and returns only when it is on the disk.</summary>
    public static void Write(string path, string text)
    {
        using var file = File.Create(path);
        file.Write(Encoding.UTF8.GetBytes(text));
        file.Flush(flushToDisk: true);
    }

    private static void UnlockIfPossible(FileInfo file)
    {
        try
        {
            file.IsReadOnly = false;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            // Ignore this. The file may belong to another user.
        }
    }

    /// <summary>Copies all files that aren't too large, with the folders they are in.</summary>
    /// <param name="onFailure">Called for each file that can't be copied. If null, the first failure throws.</param>
    private static void Copy(string folder, string targetFolder, SearchOption depth, long maxBytes, Action<Exception>? onFailure = null)
    {
        foreach (var path in Directory.EnumerateFiles(folder, "*", depth))
        {
            try
            {
                if (new FileInfo(path).Length > maxBytes) continue;
                var target = Path.Combine(targetFolder, Path.GetRelativePath(folder, path));
                Directory.CreateDirectory(Path.GetDirectoryName(target)!);
                File.WriteAllBytes(target, File.ReadAllBytes(path));
                // Private files stay private, and read-only files become writable.
                if (!OperatingSystem.IsWindows()) File.SetUnixFileMode(target, File.GetUnixFileMode(path) | UnixFileMode.UserRead | UnixFileMode.UserWrite);
            }
            catch (Exception exception) when (onFailure != null && exception is IOException or UnauthorizedAccessException)
            {
                onFailure(exception);
            }
        }
    }

    /// <summary>Renames an unreadable file so that it isn't lost, and returns its new path.</summary>
    public static string SetAside(string path)
    {
        var newPath = $"{path}.corrupt-{DateTime.UtcNow:yyyyMMddHHmmss}";
        var freePath = newPath;
        for (var number = 2; File.Exists(freePath); number++) freePath = $"{newPath}-{number}";
        File.Move(path, freePath);
        return freePath;
    }
}
