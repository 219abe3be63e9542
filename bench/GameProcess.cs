using System.Diagnostics;

namespace Bench;

/// <summary>This program once more, as a game that will be killed.</summary>
static class GameProcess
{
    public static Process Start(params string[] args) => Process.Start(new ProcessStartInfo(Environment.ProcessPath!, args)
    {
        RedirectStandardInput = true,
        RedirectStandardOutput = true,
        // Else the runtime leaves files behind for debuggers of each killed game.
        Environment = { ["DOTNET_EnableDiagnostics"] = "0" },
    })!;
}
