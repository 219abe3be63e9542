namespace Varnolo.Tests;

static class TestFolder
{
    /// <summary>A game ends without a word: what its end would still have written is not there.</summary>
    public static void Crash(string folder, Action end)
    {
        var left = Read(folder);
        end();
        Delete(folder);
        Directory.CreateDirectory(folder);
        foreach (var (file, content) in left) File.WriteAllBytes(file, content);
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
                // One of them is just being written, on another thread.
                Thread.Sleep(1);
            }
        }
    }

    /// <summary>Clears up behind a game, whose last save may still be on its way to the disk.</summary>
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
                // The try before has done it after all.
                return;
            }
            catch (IOException) when (tries < 100)
            {
                Thread.Sleep(20);
            }
        }
    }
}
