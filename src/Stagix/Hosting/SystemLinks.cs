using System.ComponentModel;
using System.Diagnostics;
using static SDL.SDL3;

namespace Stagix;

/// <summary>Opens links in the system's default application, and reports whether there is one.</summary>
internal static class SystemLinks
{
    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(5);

    public static async Task<bool> Open(Uri link)
    {
        // Pass files as plain paths. They can contain any character, and not all systems decode a link correctly.
        var address = link.IsFile && !OperatingSystem.IsMacOS() ? link.LocalPath : link.AbsoluteUri;
        if (!OperatingSystem.IsLinux()) return SDL_OpenURL(address);
        try
        {
            // Start xdg-open directly. SDL would report success as soon as xdg-open runs, even on machines without a browser.
            using var opener = Process.Start("xdg-open", [address]);
            await opener.WaitForExitAsync().WaitAsync(Timeout);
            return opener.ExitCode == 0;
        }
        catch (TimeoutException)
        {
            // With some browsers, xdg-open keeps running until the browser is closed.
            return true;
        }
        catch (Win32Exception exception)
        {
            Log.Warning($"[SystemLinks] Could not open a link: {exception.Message}");
            return false;
        }
    }
}
