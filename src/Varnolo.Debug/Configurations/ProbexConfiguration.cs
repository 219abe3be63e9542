using System.Reflection;

namespace Varnolo.Debug.Configurations;

/// <summary>The build configurations of this game. Which one is in force stands in the assembly, where the build has written it.</summary>
internal static class ProbexConfiguration
{
    private const string Key = "BuildConfiguration", Space = "Build";

    private static readonly ValueConfigurationItem Values = new("Values");

    /// <summary>Whether there are tools of testers.</summary>
    public static readonly Configurable ShowQA = new(Values, "showQA");

    static ProbexConfiguration()
    {
        var configurations = new[] { ("Debug", true), ("Release", false) }.Select(static build =>
        {
            var configuration = new Configuration(Space, build.Item1, Values);
            Values.SetValue(ShowQA.Id, configuration, build.Item2);
            return configuration;
        }).ToArray();
        var manager =
            new ConfigurationManager([.. configurations.Select(static configuration => new ConfigurationManager.BuildConfiguration(configuration.Name))]);
        manager.Initialize();
        manager.UpdateConfigurationList(configurations);
        for (var i = 0; i < configurations.Length; i++) manager.BuildConfigurations[i].ConfigurationPairs[0].SetActiveConfiguration(configurations[i]);
        if (typeof(ProbexConfiguration).Assembly.GetCustomAttributes<AssemblyMetadataAttribute>()
                .FirstOrDefault(static data => data.Key == Key)?.Value is { } active)
            manager.ApplyBuildConfiguration(active);
    }

    /// <summary>What cannot be read means no.</summary>
    public static bool MayShowQA
    {
        get
        {
            try
            {
                return ShowQA.GetValue<bool>();
            }
            catch (InvalidOperationException failure)
            {
                Log.Warning($"[ProbexConfiguration] {failure.Message}");
                return false;
            }
        }
    }
}
