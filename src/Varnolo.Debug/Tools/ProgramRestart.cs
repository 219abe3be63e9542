using System.Diagnostics;
using Stagix;

namespace Varnolo.Debug.Tools;

/// <summary>Restarts the program. The new process starts when the old one has closed its files.</summary>
internal static class ProgramRestart
{
    /// <param name="arguments">The new command-line arguments. If there are none, the current ones are used again.</param>
    public static void Run(params string[] arguments)
    {
        if (arguments.Length == 0) arguments = Environment.GetCommandLineArgs()[1..];
        var command = CreateCommand(arguments);
        if (command == null) return;
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Process.Start(command);
        Stage.Current.Quit();
    }

    /// <summary>Starts another instance of the program while this one keeps running.</summary>
    public static void Start(params string[] arguments)
    {
        var command = CreateCommand(arguments);
        if (command != null) Process.Start(command)?.Dispose();
    }

    /// <summary>Returns the current command-line arguments without the given options and their values.</summary>
    public static string[] ArgumentsWithout(params string[] excludedOptions)
    {
        var all = Environment.GetCommandLineArgs()[1..];
        return [.. all.Where((_, i) => !IsExcludedOption(i) && !IsExcludedOption(i - 1))];

        bool IsExcludedOption(int index) => index >= 0 && excludedOptions.Contains(all[index]);
    }

    /// <summary>Returns the command that starts this program, or null if its path is unknown.</summary>
    private static ProcessStartInfo? CreateCommand(string[] arguments)
    {
        var program = Environment.ProcessPath;
        if (program == null)
        {
            Log.Error("[ProgramRestart] The program's path is unknown");
            return null;
        }
        // If the program was started with the "dotnet" command, the first argument is the program's own file.
        string[] programFile = Path.GetFileNameWithoutExtension(program) == "dotnet" ? [Environment.GetCommandLineArgs()[0]] : [];
        return new(program, [.. programFile, .. arguments]) { UseShellExecute = false };
    }
}
