using System.Text;
using System.Text.Json.Nodes;
using System.Xml.Linq;

namespace Release;

/// <summary>Under which terms others have given what is in a package. They ask that these go with it.</summary>
static class Notices
{
    private const string Licences = "tools/Release/Licences";

    /// <param name="assets">What the builds of the package's programs have written about where everything came from.</param>
    public static byte[] Write(IEnumerable<string> assets)
    {
        // Many share a text, so each stands there once, below all whose it is.
        var owners = assets.SelectMany(FindPackages).Distinct().Order(StringComparer.OrdinalIgnoreCase)
            .SelectMany(static folder => Read(folder))
            .ToLookup(static notice => notice.Text, static notice => notice.Owner);
        var file = new StringBuilder("What Varnolo owes to others, and their terms.\n");
        foreach (var text in owners) file.Append($"\n{new string('=', 78)}\n{string.Join('\n', text)}\n\n{text.Key}\n");
        return Encoding.UTF8.GetBytes(file.ToString());
    }

    private static IEnumerable<string> FindPackages(string assets)
    {
        var known = JsonNode.Parse(File.ReadAllText(assets))!;
        var libraries = known["libraries"]!.AsObject()
            .Where(static library => (string?)library.Value!["type"] == "package")
            .Select(static library => (string)library.Value!["path"]!);
        // The runtime is no library: it is fetched apart, as [10.0.1, 10.0.1].
        var runtimes = known["project"]!["frameworks"]!.AsObject()
            .SelectMany(static framework => framework.Value!["downloadDependencies"]?.AsArray() ?? [])
            .Select(static download => (Name: (string)download!["name"]!, Version: (string)download["version"]!))
            .Where(static download => download.Name.Contains(".Runtime."))
            .Select(static download => $"{download.Name.ToLowerInvariant()}/{download.Version.Trim('[', ']').Split(',')[0]}");
        var roots = known["packageFolders"]!.AsObject().Select(static folder => folder.Key).ToList();
        return libraries.Concat(runtimes).Select(path => roots.Select(root => Path.Combine(root, path)).First(Directory.Exists));
    }

    /// <summary>The package's licence, and what it passes on from others.</summary>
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
        // Some pass on what others have made, and don't bring its terms.
        var passedOn = $"{Licences}/{Find("id")}.txt";
        if (File.Exists(passedOn)) files.Add(passedOn);
        return files.Select(file => (owner, File.ReadAllText(file).ReplaceLineEndings("\n").Trim()));

        string? Find(string name) => about.Elements().FirstOrDefault(element => element.Name.LocalName == name)?.Value;
    }
}
