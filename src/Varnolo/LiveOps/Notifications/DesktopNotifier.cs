using System.ComponentModel;
using System.Diagnostics;

namespace Varnolo.LiveOps.Notifications;

/// <summary>Where the system shows what a program has to say while nobody looks at it.</summary>
public interface INotifier
{
    /// <summary>Answers whether the system has taken it.</summary>
    bool Show(string title, string text);
}

/// <summary>Asks the desktop's own service, through the program that each system has for it.</summary>
public sealed class DesktopNotifier : INotifier
{
    private const string Script = "on run argv\ndisplay notification (item 2 of argv) with title (item 1 of argv)\nend run";

    public bool Show(string title, string text)
    {
        // Texts are arguments, never part of a command.
        (string Program, string[] Arguments)? call =
            OperatingSystem.IsLinux() ? ("notify-send", ["--app-name=Varnolo", "--", title, text])
            : OperatingSystem.IsMacOS() ? ("osascript", ["-e", Script, title, text])
            : null;
        if (call is not { } known) return false;
        try
        {
            using var process = Process.Start(new ProcessStartInfo(known.Program, known.Arguments) { UseShellExecute = false });
            return process != null;
        }
        catch (Win32Exception)
        {
            Log.Info($"[DesktopNotifier] There is no {known.Program} here");
            return false;
        }
    }
}
