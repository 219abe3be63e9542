using System.Text;

namespace Stagix;

/// <summary>Where the application keeps its files.</summary>
public static class DataFolder
{
    /// <summary>In bytes. What is longer is no file of the application: a whole disk may have films, too.</summary>
    private const long LongestFile = 64 * 1024 * 1024;

    /// <summary>The usual place for an application's files on this system. It may not exist yet.</summary>
    public static string Default(string application) => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), application);

    /// <summary>Creates the folder if need be and answers why it cannot be written, or null when it can.</summary>
    public static string? Check(string folder)
    {
        try
        {
            Directory.CreateDirectory(folder);
            var probe = Path.Combine(folder, ".probe");
            File.WriteAllText(probe, "");
            File.Delete(probe);
            // What a player brings back from a backup is often read-only. Folders below may be anybody's.
            foreach (var file in new DirectoryInfo(folder).EnumerateFiles())
                if (file.IsReadOnly) TryUnlock(file);
            // Where another user has brought it back, nothing in there is the player's, though he may add to it.
            Claim(folder)?.Dispose();
            return null;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException or ArgumentException or NotSupportedException)
        {
            return exception.Message;
        }
    }

    /// <summary>
    /// Copies a folder that cannot be written to a fresh one, as far as it can be read, so that the application goes on
    /// with what it had. Whoever asks gives the copy back at the end. Null when there is no place for one either.
    /// </summary>
    public static string? Borrow(string folder)
    {
        string? copy = null;
        try
        {
            copy = Directory.CreateTempSubdirectory(Path.GetFileName(folder)).FullName;
            // The folder may be a whole disk, and what lies in folders below may be anybody's.
            if (Directory.Exists(folder)) Copy(folder, copy, SearchOption.TopDirectoryOnly, LongestFile, Skip);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Skip(exception);
        }
        return copy;

        void Skip(Exception exception) => Log.Warning($"[DataFolder] Not everything could be taken over from {folder}: {exception.Message}");
    }

    /// <summary>
    /// Ends what <see cref="Borrow"/> began. Where there was no folder yet, since the disk was full, the copy becomes it as
    /// soon as there is room; one that exists stays as it was.
    /// </summary>
    public static void GiveBack(string copy, string folder)
    {
        var fresh = folder + ".new";
        try
        {
            if (Directory.Exists(folder)) return;
            Copy(copy, fresh, SearchOption.AllDirectories, long.MaxValue);
            Directory.Move(fresh, folder);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[DataFolder] What was kept for {folder} is lost: {exception.Message}");
            if (Directory.Exists(fresh)) Directory.Delete(fresh, recursive: true);
        }
        finally
        {
            Directory.Delete(copy, recursive: true);
        }
    }

    /// <summary>
    /// Takes a folder that can be written for this process until the answer is disposed. Null when another process
    /// has it: two games that save into one folder would undo each other's progress.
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

    /// <summary>Writes a file and does not return before the disk holds it.</summary>
    public static void Write(string path, string text)
    {
        using var file = File.Create(path);
        file.Write(Encoding.UTF8.GetBytes(text));
        file.Flush(flushToDisk: true);
    }

    private static void TryUnlock(FileInfo file)
    {
        try
        {
            file.IsReadOnly = false;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            // It may be anybody's, too.
        }
    }

    /// <param name="skip">Told of each file that cannot be copied. Without it, the first one ends everything.</param>
    private static void Copy(string folder, string to, SearchOption depth, long longest, Action<Exception>? skip = null)
    {
        foreach (var path in Directory.EnumerateFiles(folder, "*", depth))
        {
            try
            {
                if (new FileInfo(path).Length > longest) continue;
                var target = Path.Combine(to, Path.GetRelativePath(folder, path));
                Directory.CreateDirectory(Path.GetDirectoryName(target)!);
                File.WriteAllBytes(target, File.ReadAllBytes(path));
                // Secrets stay the player's own, and what could not be written can be.
                if (!OperatingSystem.IsWindows()) File.SetUnixFileMode(target, File.GetUnixFileMode(path) | UnixFileMode.UserRead | UnixFileMode.UserWrite);
            }
            catch (Exception exception) when (skip != null && exception is IOException or UnauthorizedAccessException)
            {
                skip(exception);
            }
        }
    }

    /// <summary>Moves a file that cannot be read out of the way without losing it, and answers its new name.</summary>
    public static string SetAside(string path)
    {
        var aside = $"{path}.corrupt-{DateTime.UtcNow:yyyyMMddHHmmss}";
        for (var i = 2; File.Exists(aside); i++) aside = $"{path}.corrupt-{DateTime.UtcNow:yyyyMMddHHmmss}-{i}";
        File.Move(path, aside);
        return aside;
    }
}
