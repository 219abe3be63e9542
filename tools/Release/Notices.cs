using System.Text;
using System.Text.Json.Nodes;
using System.Xml.Linq;

namespace Release;

/// <summary>Collects the licences of everything in a package, which must be distributed with it.</summary>
static class Notices
{
    private const string Licences = "tools/Release/Licences";

    /// <param name="assets">The files in which the builds of the package's programs list their dependencies.</param>
    public static byte[] Write(IEnumerable<string> assets)
    {
        // Many packages share a text, so each text appears only once, below the names of all its owners.
        var owners = assets.SelectMany(FindPackages).Distinct().Order(StringComparer.OrdinalIgnoreCase)
            .SelectMany(static folder => Read(folder))
            .ToLookup(static notice => notice.Text, static notice => notice.Owner);
        var file = new StringBuilder("The third-party software in Varnolo, and its licences.\n");
        foreach (var text in owners) file.Append($"\n{new string('=', 78)}\n{string.Join('\n', text)}\n\n{text.Key}\n");
        return Encoding.UTF8.GetBytes(file.ToString());
    }

    private static IEnumerable<string> FindPackages(string assets)
    {
        var known = JsonNode.Parse(File.ReadAllText(assets))!;
        var libraries = known["libraries"]!.AsObject()
            .Where(static library => (string?)library.Value!["type"] == "package")
            .Select(static library => (string)library.Value!["path"]!);
        // The runtime isn't listed as a library. It is downloaded separately, with a version such as "[10.0.1, 10.0.1]".
        var runtimes = known["project"]!["frameworks"]!.AsObject()
            .SelectMany(static framework => framework.Value!["downloadDependencies"]?.AsArray() ?? [])
            .Select(static download => (Name: (string)download!["name"]!, Version: (string)download["version"]!))
            .Where(static download => download.Name.Contains(".Runtime."))
            .Select(static download => $"{download.Name.ToLowerInvariant()}/{download.Version.Trim('[', ']').Split(',')[0]}");
        var roots = known["packageFolders"]!.AsObject().Select(static folder => folder.Key).ToList();
        return libraries.Concat(runtimes).Select(path => roots.Select(root => Path.Combine(root, path)).First(Directory.Exists));
    }

    /// <summary>Returns the package's licence, and the notices for third-party work in it.</summary>
    private static IEnumerable<(string Owner, string Text)> Read(string folder)
    {
        var about = XDocument.Load(Directory.GetFiles(folder, "*.nuspec")[0]).Root!.Elements().First();
        var owner = $"{Find("id")} {Find("version")}: {Find("copyright") ?? Find("authors")}";
        var files = Directory.GetFiles(folder)
            .Where(static file => Path.GetFileName(file).ToUpperInvariant() is var name && (name.StartsWith("LICEN") || name.Contains("NOTICE")))
            .Order(StringComparer.Ordinal)
            .ToList();
        if (!files.Exists(static file => Path.GetFileName(file).StartsWith("LICEN", StringComparison.OrdinalIgnoreCase)))
            files.Insert(0, $"{Licences}/{Find("license")}.txt");
        // Some packages contain third-party work without its licence.
        var passedOn = $"{Licences}/{Find("id")}.txt";
        if (File.Exists(passedOn)) files.Add(passedOn);
        return files.Select(file => (owner, File.ReadAllText(file).ReplaceLineEndings("\n").Trim()));

        string? Find(string name) => about.Elements().FirstOrDefault(element => element.Name.LocalName == name)?.Value;
    }
}
