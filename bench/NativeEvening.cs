/*
 * Publishes bench/Evening into a temporary folder with the dotnet command, starts the program from
 * there and passes on its exit code.
 */
using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Bench;

/// <summary>
/// Compiles the <see cref="EveningBench"/> like the players' build and runs it. Call it from the repository's root folder.
/// </summary>
static class NativeEvening
{
    public static int Run()
    {
        var folder = Directory.CreateTempSubdirectory("evening").FullName;
        try
        {
            var exitCode = RunProcess("dotnet",
            [
                "publish", "bench/Evening", "--nologo", "-v", "quiet", "-r", RuntimeInformation.RuntimeIdentifier, "-o", folder,
                "--artifacts-path", "artifacts/evening", "-p:PublishProfile=Release", "-p:TesterBuild=true",
            ]);
            // If publishing failed, there may be no program to start, so return the exit code of
            // dotnet instead.
            return exitCode == 0 ? RunProcess(Path.Combine(folder, "evening"), []) : exitCode;
        }
        finally
        {
            // The folder is deleted even when publishing fails or a process can't be started.
            Directory.Delete(folder, recursive: true);
        }
    }

    private static int RunProcess(string program, string[] arguments)
    {
        using var process = Process.Start(program, arguments);
        process.WaitForExit();
        return process.ExitCode;
    }
}
