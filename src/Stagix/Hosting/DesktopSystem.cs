using System.Reflection;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Stagix;

/// <summary>Connects the program to the player's desktop, before there is a window.</summary>
internal static unsafe class DesktopSystem
{
    /// <summary>Connects to the system's screen, and returns whether there is one.</summary>
    public static bool Connect(string title, string id)
    {
        SDL_SetAppMetadata(title, Assembly.GetEntryAssembly()?.GetName().Version?.ToString(), id);
        // Otherwise closing the window also raises a quit event, which doesn't ask the player.
        SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");
        // The last syllable of a Korean word is unfinished until the player types something else. By default, Windows shows unfinished input in a small window
        // of its own, and it is lost when the player clicks a button. Let text fields show it instead, so that they can keep it.
        if (OperatingSystem.IsWindows()) SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition");
        if (!FindScreen()) return false;
        if (SDL_GetCurrentVideoDriver() == "x11")
        {
            XErrors.HandleErrors();
            XClipboard.DropLateReplies();
        }
        return true;
    }

    /// <summary>
    /// Returns whether a screen is available. Retries for a moment, because an X server refuses connections while it is starting or restarting.
    /// </summary>
    private static bool FindScreen()
    {
        if (SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO)) return true;
        Log.Info($"[DesktopSystem] No screen is available yet: {SDL_GetError()}");
        for (var milliseconds = 20; milliseconds < 2000; milliseconds *= 2)
        {
            Thread.Sleep(milliseconds);
            if (SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO)) return true;
        }
        return false;
    }

    /// <summary>Returns the player's preferred languages as tags such as "pl-PL", most preferred first.</summary>
    public static List<string> FindLanguages()
    {
        var tags = new List<string>();
        int count;
        var locales = SDL_GetPreferredLocales(&count);
        if (locales == null) return tags;
        for (var i = 0; i < count; i++)
        {
            var language = Marshal.PtrToStringUTF8((nint)locales[i]->language);
            var country = Marshal.PtrToStringUTF8((nint)locales[i]->country);
            tags.Add(string.IsNullOrEmpty(country) ? language! : $"{language}-{country}");
        }
        SDL_free(locales);
        return tags;
    }
}
