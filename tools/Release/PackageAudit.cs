using System.Diagnostics;
using System.Text.RegularExpressions;
using System.Xml.Linq;

namespace Release;

/// <summary>
/// Asks where the packages come from whether one that any project here uses has a known hole. Builds don't ask:
/// they must not fail one morning because of what somebody has found out, or because nobody answers.
/// </summary>
static partial class PackageAudit
{
    private const string Folder = "artifacts/audit";

    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(2);

    /// <summary>What whoever makes a release should hear: each hole, and whether anybody could be asked at all.</summary>
    public static IEnumerable<string> Ask()
    {
        string[] sources = [.. RunDotnet("nuget", "list", "source", "--format", "short").Output.Split('\n')
            .Where(static line => line.StartsWith('E')) // enabled
            .Select(static line => line[(line.IndexOf(' ') + 1)..].Trim())
            .Where(static source => source.StartsWith("http", StringComparison.OrdinalIgnoreCase))];
        Directory.CreateDirectory(Folder);
        // Only a source that is named for audits admits that it knows nothing of holes; any other passes for one that knows of none.
        new XElement("configuration", new XElement("auditSources", sources.Select(static (source, i) =>
            new XElement("add", new XAttribute("key", $"source{i}"), new XAttribute("value", source))))).Save($"{Folder}/nuget.config");
        var (hasEnded, output) = RunDotnet(
            "restore", "Varnolo.slnx", "--force", "--artifacts-path", Folder, "-nodeReuse:false", "-p:NuGetAudit=true", "-p:NuGetAuditMode=all",
            "-p:TreatWarningsAsErrors=false", $"-p:RestoreRootConfigDirectory={Path.GetFullPath(Folder)}");
        return Tell(hasEnded && sources.Length > 0, output);
    }

    /// <summary>Each project repeats what it has heard.</summary>
    private static IEnumerable<string> Tell(bool hasAsked, string output)
    {
        var answers = Answer().Matches(output).Select(static answer => (Code: answer.Groups[1].Value, Text: answer.Groups[2].Value.Trim())).Distinct().ToList();
        var holes = answers.Where(static answer => answer.Code is "NU1901" or "NU1902" or "NU1903" or "NU1904").Select(static answer => answer.Text).ToList();
        var gaps = answers.Where(static answer => answer.Code is "NU1900" or "NU1905").Select(static answer => answer.Text).ToList();
        foreach (var hole in holes) yield return $"KNOWN HOLE: {hole}";
        if (!hasAsked || gaps.Count > 0) yield return $"Whether packages have {(holes.Count > 0 ? "more " : "")}known holes could not be asked. {string.Join(' ', gaps)}".Trim();
        else if (holes.Count == 0) yield return "No package has a known hole";
    }

    private static (bool HasEnded, string Output) RunDotnet(params string[] arguments)
    {
        using var process = Process.Start(new ProcessStartInfo("dotnet", arguments) { RedirectStandardOutput = true })!;
        var output = process.StandardOutput.ReadToEndAsync();
        var isInTime = process.WaitForExit(Patience);
        if (!isInTime) process.Kill(entireProcessTree: true);
        return (isInTime && process.ExitCode == 0, output.Result);
    }

    [GeneratedRegex(@"(?:warning|error) (NU\d+): (.*?)(?: \[[^\]\n]*\])?\r?$", RegexOptions.Multiline)]
    private static partial Regex Answer();
}
