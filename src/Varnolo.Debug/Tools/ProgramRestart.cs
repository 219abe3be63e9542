using System.Diagnostics;
using Stagix;

namespace Varnolo.Debug.Tools;

/// <summary>Restarts the program. The new process starts when the old one has closed its files.</summary>
internal static class ProgramRestart
{
    /// <param name="arguments">The new command-line arguments. If there are none, the current ones are used again.</param>
    public static void Run(params string[] arguments)
    {
        if (Command(arguments.Length > 0 ? arguments : Environment.GetCommandLineArgs()[1..]) is not { } command) return;
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Process.Start(command);
        Stage.Current.Quit();
    }

    /// <summary>Starts another instance of the program while this one keeps running.</summary>
    public static void Start(params string[] arguments)
    {
        if (Command(arguments) is { } command) Process.Start(command)?.Dispose();
    }

    /// <summary>Returns the current command-line arguments without the given options and their values.</summary>
    public static string[] Arguments(params string[] excludedOptions)
    {
        var all = Environment.GetCommandLineArgs()[1..];
        return [.. all.Where((argument, i) => !excludedOptions.Contains(argument) && (i == 0 || !excludedOptions.Contains(all[i - 1])))];
    }

    private static ProcessStartInfo? Command(string[] arguments)
    {
        if (Environment.ProcessPath is not { } program)
        {
            Log.Error("[ProgramRestart] The program's path is unknown");
            return null;
        }
        // If the program was started with the "dotnet" command, the first argument is the program's own file.
        string[] programFile = Path.GetFileNameWithoutExtension(program) == "dotnet" ? [Environment.GetCommandLineArgs()[0]] : [];
        return new(program, [.. programFile, .. arguments]) { UseShellExecute = false };
    }
}
