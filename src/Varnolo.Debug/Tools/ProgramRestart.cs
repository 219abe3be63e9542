using System.Diagnostics;
using Stagix;

namespace Varnolo.Debug.Tools;

/// <summary>Ends the program and starts it anew, once it has let go of its files.</summary>
internal static class ProgramRestart
{
    /// <param name="arguments">Those of the new start; without any, the same as before.</param>
    public static void Run(params string[] arguments)
    {
        if (Environment.ProcessPath is not { } program)
        {
            Log.Error("[ProgramRestart] The program does not know where it lies");
            return;
        }
        var command = Environment.GetCommandLineArgs();
        // Started by way of the runtime, the program itself is an argument.
        string[] own = Path.GetFileNameWithoutExtension(program) == "dotnet" ? [command[0]] : [];
        string[] all = [.. own, .. arguments.Length > 0 ? arguments : command[1..]];
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Process.Start(new ProcessStartInfo(program, all) { UseShellExecute = false });
        Stage.Current.Quit();
    }
}
