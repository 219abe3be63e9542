namespace Varnolo.Tests;

static class TestFolder
{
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
