using System.Diagnostics;

namespace Bench;

/// <summary>This program once more, as a game that will be killed.</summary>
static class GameProcess
{
    public static Process Start(params string[] args) => Start(Environment.ProcessPath!, args);

    /// <summary>Another program, as it is shipped.</summary>
    public static Process StartOther(string name, params string[] args) => Start(Path.Combine(AppContext.BaseDirectory, name), args);

    private static Process Start(string program, string[] args) => Process.Start(new ProcessStartInfo(program, args)
    {
        RedirectStandardInput = true,
        RedirectStandardOutput = true,
        // Else the runtime leaves files behind for debuggers of each killed game.
        Environment = { ["DOTNET_EnableDiagnostics"] = "0" },
    })!;
}
