using System.Security;
using System.Security.Cryptography;
using System.Text;

namespace Release;

/// <summary>
/// Packs the game as a signed macOS application. Every program is signed, and the main program's signature covers the list of all files.
/// Otherwise the system reports the application as damaged, and players can't allow it. The signatures don't name a developer, though.
/// </summary>
static class MacApplication
{
    private const string Name = "Varnolo", Identifier = "com.brivonne.varnolo", Program = "varnolo", Server = "varnolo-server";

    /// <summary>The folder for all other files of the game. A program's own folder may only contain programs.</summary>
    private const string GameFolder = "Resources/Game", Assembly = "Varnolo.Desktop.dll";

    /// <summary>Returns the application, with the server next to it, because players can't open programs inside the application.</summary>
    public static FileSet Build(FileSet programs, PackedFile notices, string system)
    {
        var files = programs.Files.Select(file => file with { Content = MachImage.SelectProcessor(file.Content, system) }).ToList();
        var program = files.Single(static file => file.Path == Program);
        var server = files.Single(static file => file.Path == Server);
        var resources = new FileSet([.. files.Except([program, server]).Select(SignIfProgram)]).With(notices).Below(GameFolder)
            .With(new PackedFile("Resources/varnolo.icns", Icons.Icns()));
        var info = Encoding.UTF8.GetBytes(ReadTemplate("Info").Replace("IDENTIFIER", Identifier).Replace("VERSION", Publisher.Version));
        var seal = Encoding.UTF8.GetBytes(ReadTemplate("CodeResources")
            .Replace("SHORT_HASHES", ListFiles(resources, static file => WriteHash(SHA1.HashData(file.Content))))
            .Replace("LONG_HASHES", ListFiles(resources, static file => $"<dict><key>hash2</key>{WriteHash(SHA256.HashData(file.Content))}</dict>")));
        return resources
            .With(
                program with { Path = $"MacOS/{Program}", Content = MachImage.Sign(ChangeAssemblyPath(program.Content), Identifier, info, seal) },
                new("Info.plist", info),
                new("_CodeSignature/CodeResources", seal))
            .Below($"{Name}.app/Contents")
            .With(SignIfProgram(server));
    }

    private static PackedFile SignIfProgram(PackedFile file) =>
        MachImage.Is(file.Content) ? file with { Content = MachImage.Sign(file.Content, Path.GetFileNameWithoutExtension(file.Path)) } : file;

    /// <summary>Changes the path of the assembly that the program starts. The program has space reserved for it.</summary>
    private static byte[] ChangeAssemblyPath(byte[] program)
    {
        byte[] name = [.. Encoding.UTF8.GetBytes(Assembly), 0], path = Encoding.UTF8.GetBytes($"../{GameFolder}/{Assembly}");
        var offset = program.AsSpan().IndexOf(name);
        if (offset < 0 || program.AsSpan(offset + name.Length, path.Length).ContainsAnyExcept((byte)0))
            throw new InvalidDataException($"[MacApplication] Could not change the path of {Assembly} in the program");
        byte[] changedProgram = [.. program];
        path.CopyTo(changedProgram, offset);
        return changedProgram;
    }

    private static string ListFiles(FileSet files, Func<PackedFile, string> describe) => string.Join('\n', files.Files
        .OrderBy(static file => file.Path, StringComparer.Ordinal)
        .Select(file => $"\t\t<key>{SecurityElement.Escape(file.Path)}</key>{describe(file)}"));

    private static string WriteHash(byte[] hash) => $"<data>{Convert.ToBase64String(hash)}</data>";

    private static string ReadTemplate(string name) => File.ReadAllText($"tools/Release/MacOS/{name}.plist");
}
