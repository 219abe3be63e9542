using System.ComponentModel;
using System.Diagnostics;
using static SDL.SDL3;

namespace Stagix;

/// <summary>Opens links with the system's programs, and reports whether there is one for them.</summary>
internal static class SystemLinks
{
    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(5);

    public static async Task<bool> Open(Uri link)
    {
        // A file's path can contain any character, and not all systems decode them correctly from a link.
        var address = link.IsFile && !OperatingSystem.IsMacOS() ? link.LocalPath : link.AbsoluteUri;
        if (!OperatingSystem.IsLinux()) return SDL_OpenURL(address);
        try
        {
            // SDL would only report that xdg-open has started, which it also does on machines without a browser.
            using var opener = Process.Start("xdg-open", [address]);
            await opener.WaitForExitAsync().WaitAsync(Timeout);
            return opener.ExitCode == 0;
        }
        catch (TimeoutException)
        {
            // With some browsers, xdg-open runs until they are closed.
            return true;
        }
        catch (Win32Exception exception)
        {
            Log.Warning($"[SystemLinks] Could not open a link: {exception.Message}");
            return false;
        }
    }
}
