using System.Diagnostics;
using System.Text.RegularExpressions;
using System.Xml.Linq;

namespace Release;

/// <summary>
/// Checks whether any package that the solution uses has a known vulnerability. Builds don't check
/// this, because they shouldn't suddenly fail after a new report, or because a server doesn't respond.
/// </summary>
static partial class PackageAudit
{
    private const string Folder = "artifacts/audit";

    private static readonly TimeSpan Timeout = TimeSpan.FromMinutes(2);

    /// <summary>Returns the messages for the person making the release: each vulnerability, and whether the check was possible.</summary>
    public static IEnumerable<string> Check()
    {
        var sources = FindSources();
        Directory.CreateDirectory(Folder);
        // List each source as an audit source too. Otherwise, a source without data on vulnerabilities looks as if it had found none.
        var auditSources = sources.Select(static (source, i) => new XElement("add", new XAttribute("key", $"source{i}"), new XAttribute("value", source)));
        new XElement("configuration", new XElement("auditSources", auditSources)).Save($"{Folder}/nuget.config");
        var (hasSucceeded, output) = RunDotnet(
            "restore", "Varnolo.slnx", "--force", "--artifacts-path", Folder, "-nodeReuse:false", "-p:NuGetAudit=true", "-p:NuGetAuditMode=all",
            "-p:TreatWarningsAsErrors=false", $"-p:RestoreRootConfigDirectory={Path.GetFullPath(Folder)}");
        return GetMessages(hasSucceeded && sources.Length > 0, output);
    }

    /// <summary>Returns the addresses of the enabled package sources. Lines such as "E https://…" list them, and "D" marks disabled ones.</summary>
    private static string[] FindSources() => [.. RunDotnet("nuget", "list", "source", "--format", "short").Output.Split('\n')
        .Where(static line => line.StartsWith('E'))
        .Select(static line => line[(line.IndexOf(' ') + 1)..].Trim())
        .Where(static source => source.StartsWith("http", StringComparison.OrdinalIgnoreCase))];

    /// <summary>Converts the output to messages. Each project repeats the same warnings, so duplicates are removed.</summary>
    private static IEnumerable<string> GetMessages(bool hasChecked, string output)
    {
        var warnings = WarningPattern().Matches(output)
            .Select(static match => (Code: match.Groups[1].Value, Text: match.Groups[2].Value.Trim()))
            .Distinct()
            .ToList();
        var vulnerabilities = warnings.Where(static warning => warning.Code is "NU1901" or "NU1902" or "NU1903" or "NU1904")
            .Select(static warning => warning.Text)
            .ToList();
        var failures = warnings.Where(static warning => warning.Code is "NU1900" or "NU1905").Select(static warning => warning.Text).ToList();
        foreach (var vulnerability in vulnerabilities) yield return $"KNOWN VULNERABILITY: {vulnerability}";
        if (!hasChecked || failures.Count > 0)
        {
            var more = vulnerabilities.Count > 0 ? "more " : "";
            yield return $"The packages could not be checked for {more}known vulnerabilities. {string.Join(' ', failures)}".Trim();
        }
        else if (vulnerabilities.Count == 0) yield return "No package has a known vulnerability";
    }

    private static (bool HasEnded, string Output) RunDotnet(params string[] arguments)
    {
        using var process = Process.Start(new ProcessStartInfo("dotnet", arguments) { RedirectStandardOutput = true })!;
        var output = process.StandardOutput.ReadToEndAsync();
        var hasExited = process.WaitForExit(Timeout);
        if (!hasExited) process.Kill(entireProcessTree: true);
        return (hasExited && process.ExitCode == 0, output.Result);
    }

    [GeneratedRegex(@"(?:warning|error) (NU\d+): (.*?)(?: \[[^\]\n]*\])?\r?$", RegexOptions.Multiline)]
    private static partial Regex WarningPattern();
}
