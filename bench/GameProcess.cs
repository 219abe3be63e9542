using System.Diagnostics;

namespace Bench;

/// <summary>Starts this program a second time, to run a game that will be killed.</summary>
static class GameProcess
{
    public static Process Start(params string[] args) => Start(Environment.ProcessPath!, args);

    /// <summary>Starts another program from the output folder, as it is shipped.</summary>
    public static Process StartOther(string name, params string[] args) => Start(Path.Combine(AppContext.BaseDirectory, name), args);

    private static Process Start(string program, string[] args) => Process.Start(new ProcessStartInfo(program, args)
    {
        RedirectStandardInput = true,
        RedirectStandardOutput = true,
        // Otherwise the runtime leaves debugger files behind for every killed process.
        Environment = { ["DOTNET_EnableDiagnostics"] = "0" },
    })!;
}
