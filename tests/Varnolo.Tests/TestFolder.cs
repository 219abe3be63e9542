namespace Varnolo.Tests;

static class TestFolder
{
    /// <summary>Simulates a crash by discarding everything that the game writes while it shuts down.</summary>
    public static void Crash(string folder, Action end)
    {
        var contents = Read(folder);
        end();
        Delete(folder);
        Directory.CreateDirectory(folder);
        foreach (var (file, content) in contents) File.WriteAllBytes(file, content);
    }

    private static Dictionary<string, byte[]> Read(string folder)
    {
        while (true)
        {
            try
            {
                return Directory.GetFiles(folder).ToDictionary(static file => file, File.ReadAllBytes);
            }
            catch (IOException)
            {
                // One of the files is being written by another thread.
                Thread.Sleep(1);
            }
        }
    }

    /// <summary>Deletes the folder of a game, even if its last save is still being written.</summary>
    public static void Delete(string folder)
    {
        for (var tries = 0; ; tries++)
        {
            try
            {
                Directory.Delete(folder, recursive: true);
                return;
            }
            catch (DirectoryNotFoundException)
            {
                // The previous attempt succeeded after all.
                return;
            }
            catch (IOException) when (tries < 100)
            {
                Thread.Sleep(20);
            }
        }
    }
}
