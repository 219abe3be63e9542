using System.Security;
using System.Security.Cryptography;
using System.Text;

namespace Release;

/// <summary>
/// The game as an application of macOS, sealed: every program is signed, and the main one's signature covers the list of
/// all files. Without that the system calls it damaged, and the player cannot allow it. Nobody vouches for it, though.
/// </summary>
static class MacApplication
{
    private const string Name = "Varnolo", Identifier = "com.brivonne.varnolo", Program = "varnolo", Server = "varnolo-server";

    /// <summary>What is no program may not lie beside one, so all that belongs to the game lies among the resources.</summary>
    private const string Home = "Resources/Game", Assembly = "Varnolo.Desktop.dll";

    /// <summary>The application, and beside it the server, since nobody can open what lies within.</summary>
    public static FileSet Build(FileSet programs, PackedFile notices, string system)
    {
        var files = programs.Files.Select(file => file with { Content = MachImage.Pick(file.Content, system) }).ToList();
        var program = files.Single(static file => file.Path == Program);
        var server = files.Single(static file => file.Path == Server);
        var resources = new FileSet([.. files.Except([program, server]).Select(Sign)]).With(notices).Below(Home)
            .With(new PackedFile("Resources/varnolo.icns", Icons.Icns()));
        var info = Encoding.UTF8.GetBytes(Read("Info").Replace("IDENTIFIER", Identifier).Replace("VERSION", Publisher.Version));
        var seal = Encoding.UTF8.GetBytes(Read("CodeResources")
            .Replace("SHORT_HASHES", List(resources, static file => Write(SHA1.HashData(file.Content))))
            .Replace("LONG_HASHES", List(resources, static file => $"<dict><key>hash2</key>{Write(SHA256.HashData(file.Content))}</dict>")));
        return resources
            .With(
                program with { Path = $"MacOS/{Program}", Content = MachImage.Sign(LeadHome(program.Content), Identifier, info, seal) },
                new("Info.plist", info),
                new("_CodeSignature/CodeResources", seal))
            .Below($"{Name}.app/Contents")
            .With(Sign(server));
    }

    private static PackedFile Sign(PackedFile file) =>
        MachImage.Is(file.Content) ? file with { Content = MachImage.Sign(file.Content, Path.GetFileNameWithoutExtension(file.Path)) } : file;

    /// <summary>The program holds the name of what it starts, with room for a path.</summary>
    private static byte[] LeadHome(byte[] program)
    {
        byte[] name = [.. Encoding.UTF8.GetBytes(Assembly), 0], path = Encoding.UTF8.GetBytes($"../{Home}/{Assembly}");
        var place = program.AsSpan().IndexOf(name);
        if (place < 0 || program.AsSpan(place + name.Length, path.Length).ContainsAnyExcept((byte)0))
            throw new InvalidDataException("[MacApplication] The program does not say what it starts");
        byte[] led = [.. program];
        path.CopyTo(led, place);
        return led;
    }

    private static string List(FileSet files, Func<PackedFile, string> describe) => string.Join('\n', files.Files
        .OrderBy(static file => file.Path, StringComparer.Ordinal)
        .Select(file => $"\t\t<key>{SecurityElement.Escape(file.Path)}</key>{describe(file)}"));

    private static string Write(byte[] hash) => $"<data>{Convert.ToBase64String(hash)}</data>";

    private static string Read(string name) => File.ReadAllText($"tools/Release/MacOS/{name}.plist");
}
