using System.Diagnostics;
using Stagix;

namespace Varnolo.Debug.Tools;

/// <summary>Ends the program and starts it anew, once it has let go of its files.</summary>
internal static class ProgramRestart
{
    /// <param name="arguments">Those of the new start; without any, the same as before.</param>
    public static void Run(params string[] arguments)
    {
        if (Command(arguments.Length > 0 ? arguments : Environment.GetCommandLineArgs()[1..]) is not { } command) return;
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Process.Start(command);
        Stage.Current.Quit();
    }

    /// <summary>Starts the program once more beside this one, which goes on.</summary>
    public static void Start(params string[] arguments)
    {
        if (Command(arguments) is { } command) Process.Start(command)?.Dispose();
    }

    /// <summary>The arguments of this start but for some options, each of which has a value.</summary>
    public static string[] Arguments(params string[] without)
    {
        var all = Environment.GetCommandLineArgs()[1..];
        return [.. all.Where((argument, i) => !without.Contains(argument) && (i == 0 || !without.Contains(all[i - 1])))];
    }

    private static ProcessStartInfo? Command(string[] arguments)
    {
        if (Environment.ProcessPath is not { } program)
        {
            Log.Error("[ProgramRestart] The program does not know where it lies");
            return null;
        }
        // Started by way of the runtime, the program itself is an argument.
        string[] own = Path.GetFileNameWithoutExtension(program) == "dotnet" ? [Environment.GetCommandLineArgs()[0]] : [];
        return new(program, [.. own, .. arguments]) { UseShellExecute = false };
    }
}
