using System.ComponentModel;
using System.Diagnostics;
using Varnolo.Core.Timing;

namespace Varnolo.LiveOps.Notifications;

/// <summary>Shows system notifications while the game is out of sight.</summary>
internal interface INotifier
{
    /// <summary>Returns whether the system accepted the notification.</summary>
    /// <param name="opened">Called when the player clicks the notification. Not every system reports this.</param>
    bool Show(string title, string text, Action opened);
}

/// <summary>Uses the command-line program that each system provides for notifications.</summary>
internal sealed class DesktopNotifier : INotifier
{
    private const string AppleScript = "on run argv\ndisplay notification (item 2 of argv) with title (item 1 of argv)\nend run";

    // A toast must come from an app that the system knows. PowerShell is one.
    private const string WindowsScript = """
        $kind = [Windows.UI.Notifications.ToastNotificationManager, Windows.UI.Notifications, ContentType = WindowsRuntime]
        $toast = $kind::GetTemplateContent([Windows.UI.Notifications.ToastTemplateType]::ToastText02)
        $lines = $toast.GetElementsByTagName('text')
        $null = $lines[0].AppendChild($toast.CreateTextNode($env:NOTICE_TITLE))
        $null = $lines[1].AppendChild($toast.CreateTextNode($env:NOTICE_TEXT))
        $shell = '{1AC14E77-02E7-4E5D-B744-2EB1AE5198B7}\WindowsPowerShell\v1.0\powershell.exe'
        $kind::CreateToastNotifier($shell).Show([Windows.UI.Notifications.ToastNotification]::new($toast))
        """;

    public bool Show(string title, string text, Action opened)
    {
        // Texts are passed as arguments or variables, never as part of a command.
        string[] notice = ["--app-name=Varnolo", "--", title, text];
        return OperatingSystem.IsLinux() ? Run("notify-send", ["--action=default=Play", .. notice], opened, () => Run("notify-send", notice, opened))
            : OperatingSystem.IsMacOS() ? Run("osascript", ["-e", AppleScript, title, text], opened)
            : OperatingSystem.IsWindows() && Run("powershell", ["-NoProfile", "-NonInteractive", "-Command", WindowsScript], opened);

        bool Run(string program, string[] arguments, Action opened, Action? refused = null)
        {
            var start = new ProcessStartInfo(program, arguments) { UseShellExecute = false, CreateNoWindow = true, RedirectStandardOutput = true };
            start.Environment["NOTICE_TITLE"] = title;
            start.Environment["NOTICE_TEXT"] = text;
            try
            {
                if (Process.Start(start) is not { } process) return false;
                Follow(process, opened, refused).LogFailure("[DesktopNotifier] Nobody knows what became of a notice");
                return true;
            }
            catch (Win32Exception)
            {
                Log.Info($"[DesktopNotifier] There is no {program} here");
                return false;
            }
        }
    }

    /// <param name="refused">Called if the program failed because it didn't understand the arguments.</param>
    private static async Task Follow(Process process, Action opened, Action? refused)
    {
        using (process)
        {
            var answer = await process.StandardOutput.ReadToEndAsync();
            await process.WaitForExitAsync();
            if (answer.Trim() == "default") opened();
            else if (process.ExitCode != 0) refused?.Invoke();
        }
    }
}
