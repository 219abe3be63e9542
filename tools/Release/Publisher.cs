using System.Diagnostics;

namespace Release;

/// <summary>Compiles the game for one system.</summary>
static class Publisher
{
    public static readonly string Version = typeof(Publisher).Assembly.GetName().Version!.ToString(3);

    /// <summary>All files of the game, or null when it could not be compiled.</summary>
    public static FileSet? Publish(string system)
    {
        var folder = Directory.CreateTempSubdirectory("varnolo").FullName;
        try
        {
            var (icon, program) = (Path.Combine(folder, "varnolo.ico"), Path.Combine(folder, "program"));
            File.WriteAllBytes(icon, Icons.Ico());
            using var compiler = Process.Start("dotnet",
                ["publish", "src/Varnolo.Desktop", "--nologo", "-v", "quiet", "-r", system, "-o", program, "-p:PublishProfile=Release", $"-p:GameIcon={icon}"]);
            compiler.WaitForExit();
            if (compiler.ExitCode != 0) return null;
            // Whoever reads the crash of a native game needs them; players don't.
            var symbols = $"src/Varnolo.Desktop/bin/Release/net10.0/{system}/native/Varnolo.Desktop.dbg";
            if (File.Exists(symbols)) File.Copy(symbols, $"release/varnolo-{Version}-{system}.dbg", overwrite: true);
            return FileSet.Of(program);
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }
}
