using System.Globalization;
using System.Text;

namespace Release;

/// <summary>Creates the installation packages for each operating system.</summary>
static class Package
{
    /// <summary>The dependencies of the .deb package. Some have a version in their name, and any version will do.</summary>
    private static readonly string Dependencies = string.Join(", ",
    [
        "libc6 (>= 2.34)",
        string.Join(" | ", Enumerable.Range(66, 20).Reverse().Select(static version => $"libicu{version}")),
        "libssl3t64 | libssl3 | libssl1.1",
        "libfontconfig1", "libx11-6", "libxext6", "libxcursor1", "libxi6", "libxrandr2", "libxfixes3",
    ]);

    /// <summary>The version of the .deb package. It includes the time, because apt may not install a newer build if its version is the same.</summary>
    private static readonly string DebianVersion = $"{Publisher.Version}-{DateTime.UtcNow.ToString("yyyyMMddHHmm", CultureInfo.InvariantCulture)}";

    /// <summary>Returns the function that writes a system's packages and returns their paths, or null if the system has no packages.</summary>
    public static Func<FileSet, string, string[]>? FindWriter(string system) => system.Split('-')[0] switch
    {
        "linux" => MakeForLinux,
        "win" => MakeForWindows,
        "osx" => MakeForMac,
        _ => null,
    };

    /// <summary>Makes an archive that players can unpack anywhere, and a .deb package.</summary>
    private static string[] MakeForLinux(FileSet programs, string system)
    {
        var icon = new PackedFile("varnolo.png", Icons.Png(256));
        var menuEntries = new FileSet([ReadForLinux("varnolo.desktop"), ReadForLinux("varnolo-server.desktop")]);
        var installer = ReadForLinux("install.sh") with { IsProgram = true };
        var archive = GetPath(system, "tar.xz");
        File.WriteAllBytes(archive, programs.With(icon, ReadGuide(), WriteNotices(), installer).With(menuEntries).Below("varnolo").ToTarXz());
        var debian = GetPath(system, "deb");
        WriteDebian(debian, Install(programs, icon, menuEntries), system);
        return [archive, debian];
    }

    /// <summary>Returns all files where Linux distributions expect them.</summary>
    private static FileSet Install(FileSet programs, PackedFile icon, FileSet menuEntries)
    {
        const string programFolder = "./usr/lib/varnolo", documentFolder = "./usr/share/doc/varnolo";
        PackedFile guide = ReadGuide(), notices = WriteNotices();
        return programs.Below(programFolder).With(menuEntries.Below("./usr/share/applications")).With(
            icon with { Path = "./usr/share/icons/hicolor/256x256/apps/varnolo.png" },
            guide with { Path = $"{documentFolder}/{guide.Path}" },
            notices with { Path = $"{documentFolder}/copyright" },
            new($"{programFolder}/{notices.Path}", [], Link: "../../share/doc/varnolo/copyright"),
            new("./usr/bin/varnolo", [], Link: "../lib/varnolo/varnolo"),
            new("./usr/bin/varnolo-server", [], Link: "../lib/varnolo/varnolo-server"));
    }

    private static void WriteDebian(string path, FileSet installed, string system)
    {
        // On GNOME with Wayland, libdecor draws the window's title bar.
        var control = $"""
            Package: varnolo
            Version: {DebianVersion}
            Architecture: {(system.EndsWith("arm64", StringComparison.Ordinal) ? "arm64" : "amd64")}
            Maintainer: Brivonne
            Installed-Size: {installed.Size / 1024}
            Depends: {Dependencies}
            Recommends: fonts-noto-core, fonts-noto-cjk, libdecor-0-0
            Section: games
            Priority: optional
            Description: A sowing board game

            """;
        var controlFile = new PackedFile("./control", Encoding.UTF8.GetBytes(control.ReplaceLineEndings("\n")));
        using var file = File.Create(path);
        file.Write("!<arch>\n"u8);
        AddPart("debian-binary", "2.0\n"u8);
        AddPart("control.tar.xz", new FileSet([controlFile]).ToTarXz());
        AddPart("data.tar.xz", installed.ToTarXz());

        // Each part begins at an even offset, after a header of fixed width: name, time, owner, group, permissions and length.
        void AddPart(string name, ReadOnlySpan<byte> content)
        {
            file.Write(Encoding.ASCII.GetBytes($"{name,-16}{0,-12}{0,-6}{0,-6}{100644,-8}{content.Length,-10}`\n"));
            file.Write(content);
            if (content.Length % 2 == 1) file.WriteByte((byte)'\n');
        }
    }

    private static string[] MakeForWindows(FileSet programs, string system)
    {
        var path = GetPath(system, "zip");
        programs.With(ReadGuide(), WriteNotices()).Below("Varnolo").WriteZip(path);
        return [path];
    }

    private static string[] MakeForMac(FileSet programs, string system)
    {
        var path = GetPath(system, "zip");
        MacApplication.Build(programs, WriteNotices(), system).With(ReadGuide(), WriteNotices()).WriteZip(path);
        SealCheck.Verify(path);
        return [path];
    }

    private static PackedFile ReadGuide() => new("README.txt", File.ReadAllBytes("tools/Release/README.txt"));

    private static PackedFile WriteNotices() => new("notices.txt", Publisher.WriteNotices());

    private static PackedFile ReadForLinux(string name) => new(name, File.ReadAllBytes($"tools/Release/Linux/{name}"));

    private static string GetPath(string system, string kind) => $"release/varnolo-{Publisher.Version}-{system}.{kind}";
}
