namespace Stagix;

/// <summary>Where the application keeps its files.</summary>
public static class DataFolder
{
    /// <summary>The usual place for an application's files on this system.</summary>
    public static string Default(string application) => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create), application);

    /// <summary>Creates the folder if need be and answers why it cannot be written, or null when it can.</summary>
    public static string? Check(string folder)
    {
        try
        {
            Directory.CreateDirectory(folder);
            var probe = Path.Combine(folder, ".probe");
            File.WriteAllText(probe, "");
            File.Delete(probe);
            return null;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException or ArgumentException or NotSupportedException)
        {
            return exception.Message;
        }
    }

    /// <summary>Replaces a file in one step, so that a crash leaves either the old text or the new one.</summary>
    public static void Replace(string path, string text)
    {
        var fresh = path + ".new";
        File.WriteAllText(fresh, text);
        File.Move(fresh, path, overwrite: true);
    }

    /// <summary>Moves a file that cannot be read out of the way without losing it, and answers its new name.</summary>
    public static string SetAside(string path)
    {
        for (var i = 1; ; i++)
        {
            var aside = $"{path}.broken{i}";
            if (File.Exists(aside)) continue;
            File.Move(path, aside);
            return aside;
        }
    }
}
