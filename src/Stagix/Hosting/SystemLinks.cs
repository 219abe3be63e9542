using System.ComponentModel;
using System.Diagnostics;
using static SDL.SDL3;

namespace Stagix;

/// <summary>Hands links to the system, and finds out whether it knows what to do with them.</summary>
internal static class SystemLinks
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(5);

    public static async Task<bool> Open(Uri link)
    {
        // A file's path has any letters, and not all systems find them again in a link.
        var address = link.IsFile && !OperatingSystem.IsMacOS() ? link.LocalPath : link.AbsoluteUri;
        if (!OperatingSystem.IsLinux()) return SDL_OpenURL(address);
        try
        {
            // SDL would only tell that this program has started, which it also does where there is no browser.
            using var opener = Process.Start("xdg-open", [address]);
            await opener.WaitForExitAsync().WaitAsync(Patience);
            return opener.ExitCode == 0;
        }
        catch (TimeoutException)
        {
            // It stays as long as some browsers do.
            return true;
        }
        catch (Win32Exception exception)
        {
            Log.Warning($"[SystemLinks] Links cannot be opened here: {exception.Message}");
            return false;
        }
    }
}
