using System.ComponentModel;
using System.Diagnostics;
using Varnolo.Core.Timing;

namespace Varnolo.LiveOps.Notifications;

/// <summary>Shows system notifications while the game isn't visible.</summary>
internal interface INotifier
{
    /// <summary>Returns whether the system accepted the notification.</summary>
    /// <param name="onOpened">Called when the player clicks the notification. Not every system reports this.</param>
    bool Show(string title, string text, Action onOpened);
}

/// <summary>Uses the command-line program that each system provides for notifications.</summary>
internal sealed class DesktopNotifier : INotifier
{
    private const string AppleScript = "on run argv\ndisplay notification (item 2 of argv) with title (item 1 of argv)\nend run";

    // Toasts must come from a registered app, such as PowerShell.
    private const string WindowsScript = """
        $kind = [Windows.UI.Notifications.ToastNotificationManager, Windows.UI.Notifications, ContentType = WindowsRuntime]
        $toast = $kind::GetTemplateContent([Windows.UI.Notifications.ToastTemplateType]::ToastText02)
        $lines = $toast.GetElementsByTagName('text')
        $null = $lines[0].AppendChild($toast.CreateTextNode($env:NOTICE_TITLE))
        $null = $lines[1].AppendChild($toast.CreateTextNode($env:NOTICE_TEXT))
        $shell = '{1AC14E77-02E7-4E5D-B744-2EB1AE5198B7}\WindowsPowerShell\v1.0\powershell.exe'
        $kind::CreateToastNotifier($shell).Show([Windows.UI.Notifications.ToastNotification]::new($toast))
        """;

    public bool Show(string title, string text, Action onOpened)
    {
        // Texts are passed as arguments or variables, never as part of a command.
        if (OperatingSystem.IsMacOS()) return Run("osascript", ["-e", AppleScript, title, text]);
        if (OperatingSystem.IsWindows()) return Run("powershell", ["-NoProfile", "-NonInteractive", "-Command", WindowsScript]);
        if (!OperatingSystem.IsLinux()) return false;
        string[] linuxArguments = ["--app-name=Varnolo", "--", title, text];
        // If this fails, try again without the action, because older versions of the program don't support actions.
        return Run("notify-send", ["--action=default=Play", .. linuxArguments], onFailed: () => Run("notify-send", linuxArguments));

        bool Run(string program, string[] arguments, Action? onFailed = null)
        {
            var startInfo = new ProcessStartInfo(program, arguments) { UseShellExecute = false, CreateNoWindow = true, RedirectStandardOutput = true };
            startInfo.Environment["NOTICE_TITLE"] = title;
            startInfo.Environment["NOTICE_TEXT"] = text;
            try
            {
                if (Process.Start(startInfo) is not { } process) return false;
                WaitForResult(process, onOpened, onFailed).LogFailure("[DesktopNotifier] Could not determine the result of a notification");
                return true;
            }
            catch (Win32Exception)
            {
                Log.Info($"[DesktopNotifier] {program} is not available");
                return false;
            }
        }
    }

    /// <param name="onFailed">Called if the program failed because it didn't understand the arguments.</param>
    private static async Task WaitForResult(Process process, Action onOpened, Action? onFailed)
    {
        using (process)
        {
            var output = await process.StandardOutput.ReadToEndAsync();
            await process.WaitForExitAsync();
            if (output.Trim() == "default") onOpened();
            else if (process.ExitCode != 0) onFailed?.Invoke();
        }
    }
}
