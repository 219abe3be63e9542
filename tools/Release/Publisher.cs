using System.Diagnostics;

namespace Release;

/// <summary>Compiles the game for one system.</summary>
static class Publisher
{
    /// <summary>A place of its own, so that it disturbs no other build.</summary>
    private const string Artifacts = "artifacts";

    public static readonly string Version = typeof(Publisher).Assembly.GetName().Version!.ToString(3);

    /// <summary>All files of the game, or null when it could not be compiled.</summary>
    public static FileSet? Publish(string system)
    {
        var folder = Path.GetFullPath($"{Artifacts}/package/{system}");
        // Whatever ended an earlier release in the middle may have left half of it.
        if (Directory.Exists(folder)) Directory.Delete(folder, recursive: true);
        Directory.CreateDirectory(folder);
        try
        {
            var icon = Path.Combine(folder, "varnolo.ico");
            var program = Path.Combine(folder, "program");
            File.WriteAllBytes(icon, Icons.Ico());
            using var compiler = Process.Start("dotnet",
                [
                    "publish", "src/Varnolo.Desktop", "--nologo", "-v", "quiet", "-r", system, "-o", program, "--artifacts-path", Artifacts,
                    "-p:PublishProfile=Release", $"-p:GameIcon={icon}",
                    // Nothing that was started for it goes on when it has ended.
                    "-nodeReuse:false", "-p:UseSharedCompilation=false",
                ]);
            compiler.WaitForExit();
            if (compiler.ExitCode != 0) return null;
            // Whoever reads the crash of a native game needs them; players don't.
            var symbols = $"{Artifacts}/bin/Varnolo.Desktop/release_{system}/native/Varnolo.Desktop.dbg";
            if (File.Exists(symbols)) File.Copy(symbols, $"release/varnolo-{Version}-{system}.dbg", overwrite: true);
            return FileSet.Of(program);
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }
}
