using System.Reflection;

namespace Varnolo.Debug.Configurations;

/// <summary>The build configurations of this game. The build writes the name of the active one into the assembly's metadata.</summary>
internal static class ProbexConfiguration
{
    private const string Key = "BuildConfiguration", Space = "Build";

    private static readonly ValueConfigurationItem Values = new("Values");

    /// <summary>Whether the tester tools are available.</summary>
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

    /// <summary>The value of <see cref="ShowQA"/>, or false if it can't be read.</summary>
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
                Log.Warning($"[ProbexConfiguration] The tester tools are unavailable: {failure.Message}");
                return false;
            }
        }
    }
}
