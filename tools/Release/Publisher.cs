using System.Diagnostics;

namespace Release;

/// <summary>Compiles the programs in a package for one system.</summary>
static class Publisher
{
    /// <summary>The output folder. It is separate, so that other builds aren't affected.</summary>
    private const string Artifacts = "artifacts";

    /// <summary>The game, and the server for people who play together.</summary>
    private static readonly string[] Projects = ["Varnolo.Desktop", "Varnolo.Server"];

    public static readonly string Version = typeof(Publisher).Assembly.GetName().Version!.ToString(3);

    /// <summary>Returns all files of both programs, or null if one of them couldn't be compiled.</summary>
    public static FileSet? Publish(string system)
    {
        var folder = Path.GetFullPath($"{Artifacts}/package/{system}");
        // An interrupted release may have left files here.
        if (Directory.Exists(folder)) Directory.Delete(folder, recursive: true);
        Directory.CreateDirectory(folder);
        try
        {
            var icon = Path.Combine(folder, "varnolo.ico");
            var programs = Path.Combine(folder, "programs");
            File.WriteAllBytes(icon, Icons.Ico());
            if (!Projects.All(project => TryCompile(project, system, programs, icon))) return null;
            // These symbols are needed to read crash reports from the native build, but players don't need them.
            var symbols = $"{Artifacts}/bin/Varnolo.Desktop/release_{system}/native/Varnolo.Desktop.dbg";
            if (File.Exists(symbols)) File.Copy(symbols, $"release/varnolo-{Version}-{system}.dbg", overwrite: true);
            return FileSet.Of(programs);
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    public static byte[] WriteNotices() => Notices.Write(Projects.Select(static project => $"{Artifacts}/obj/{project}/project.assets.json"));

    private static bool TryCompile(string project, string system, string folder, string icon)
    {
        using var compiler = Process.Start("dotnet",
            [
                "publish", $"src/{project}", "--nologo", "-v", "quiet", "-r", system, "-o", folder, "--artifacts-path", Artifacts,
                "-p:PublishProfile=Release", $"-p:GameIcon={icon}",
                // Don't leave any compiler processes running afterwards.
                "-nodeReuse:false", "-p:UseSharedCompilation=false",
            ]);
        compiler.WaitForExit();
        return compiler.ExitCode == 0;
    }
}
