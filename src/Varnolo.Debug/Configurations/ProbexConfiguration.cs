using System.Reflection;

namespace Varnolo.Debug.Configurations;

/// <summary>The configuration with which this program was built.</summary>
internal static class ProbexConfiguration
{
    private const string TestersBuild = "Debug";

    /// <summary>"Debug" or "Release". The build writes it into the assembly's metadata.</summary>
    public static string? Name { get; } = FindMetadata("BuildConfiguration");

    /// <summary>Whether testers get their tools.</summary>
    public static bool MayShowQA => Name == TestersBuild;

    private static string? FindMetadata(string key)
    {
        var metadata = typeof(ProbexConfiguration).Assembly.GetCustomAttributes<AssemblyMetadataAttribute>();
        return metadata.FirstOrDefault(entry => entry.Key == key)?.Value;
    }
}
