using System.Text;
using System.Text.Json.Nodes;
using System.Xml.Linq;

namespace Release;

/// <summary>Collects the licences of everything in a package, which must be distributed with it.</summary>
static class Notices
{
    private const string LicenceFolder = "tools/Release/Licences";

    /// <param name="assetFiles">The files in which the builds of the package's programs list their dependencies.</param>
    public static byte[] Write(IEnumerable<string> assetFiles)
    {
        // Many packages share a text, so each text appears only once, below the names of all packages that use it.
        var ownersByText = assetFiles.SelectMany(FindPackages).Distinct().Order(StringComparer.OrdinalIgnoreCase)
            .SelectMany(static folder => ReadLicences(folder))
            .ToLookup(static notice => notice.Text, static notice => notice.Owner);
        var file = new StringBuilder("The third-party software in Varnolo, and its licences.\n");
        foreach (var owners in ownersByText) file.Append($"\n{new string('=', 78)}\n{string.Join('\n', owners)}\n\n{owners.Key}\n");
        return Encoding.UTF8.GetBytes(file.ToString());
    }

    private static IEnumerable<string> FindPackages(string assetFile)
    {
        var assets = JsonNode.Parse(File.ReadAllText(assetFile))!;
        var libraries = assets["libraries"]!.AsObject()
            .Where(static library => (string?)library.Value!["type"] == "package")
            .Select(static library => (string)library.Value!["path"]!);
        // The runtime isn't listed as a library. It is downloaded separately, with a version such as "[10.0.1, 10.0.1]".
        var runtimes = assets["project"]!["frameworks"]!.AsObject()
            .SelectMany(static framework => framework.Value!["downloadDependencies"]?.AsArray() ?? [])
            .Select(static download => (Name: (string)download!["name"]!, Version: (string)download["version"]!))
            .Where(static download => download.Name.Contains(".Runtime."))
            .Select(static download => $"{download.Name.ToLowerInvariant()}/{download.Version.Trim('[', ']').Split(',')[0]}");
        var roots = assets["packageFolders"]!.AsObject().Select(static folder => folder.Key).ToList();
        return libraries.Concat(runtimes).Select(path => roots.Select(root => Path.Combine(root, path)).First(Directory.Exists));
    }

    /// <summary>Returns the package's licence, and the notices for third-party work in it.</summary>
    private static IEnumerable<(string Owner, string Text)> ReadLicences(string folder)
    {
        var metadata = XDocument.Load(Directory.GetFiles(folder, "*.nuspec")[0]).Root!.Elements().First();
        var owner = $"{GetValue("id")} {GetValue("version")}: {GetValue("copyright") ?? GetValue("authors")}";
        var files = Directory.GetFiles(folder).Where(static file => IsLicence(file) || IsNotice(file)).Order(StringComparer.Ordinal).ToList();
        if (!files.Exists(IsLicence)) files.Insert(0, $"{LicenceFolder}/{GetValue("license")}.txt");
        // Add the licence of third-party work if the package contains the work without it.
        var thirdPartyLicence = $"{LicenceFolder}/{GetValue("id")}.txt";
        if (File.Exists(thirdPartyLicence)) files.Add(thirdPartyLicence);
        return files.Select(file => (owner, File.ReadAllText(file).ReplaceLineEndings("\n").Trim()));

        string? GetValue(string name) => metadata.Elements().FirstOrDefault(element => element.Name.LocalName == name)?.Value;
    }

    // Some packages use the American spelling.
    private static bool IsLicence(string file) => Path.GetFileName(file).StartsWith("LICEN", StringComparison.OrdinalIgnoreCase);

    private static bool IsNotice(string file) => Path.GetFileName(file).Contains("NOTICE", StringComparison.OrdinalIgnoreCase);
}
