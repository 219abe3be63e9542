using System.Reflection;

namespace Varnolo.Debug.Configurations;

/// <summary>
/// The build configurations of this game, which only differ in <see cref="ShowQA"/> so far. The build writes the name of the active one into the assembly's
/// metadata.
/// </summary>
internal static class ProbexConfiguration
{
    private const string Key = "BuildConfiguration", Space = "Build";

    private static readonly ValueConfigurationItem Values = new("Values");

    /// <summary>Whether the tester tools are available.</summary>
    public static readonly Configurable ShowQA = new(Values, "showQA");

    static ProbexConfiguration()
    {
        Configuration[] configurations = [CreateConfiguration("Debug", showQA: true), CreateConfiguration("Release", showQA: false)];
        var builds = Array.ConvertAll(configurations, static configuration => new ConfigurationManager.BuildConfiguration(configuration.Name));
        var manager = new ConfigurationManager(builds);
        manager.Initialize();
        manager.UpdateConfigurationList(configurations);
        // Each build configuration selects the configuration with the same name. There is only one space, so it has only one pair.
        for (var i = 0; i < builds.Length; i++) builds[i].ConfigurationPairs.Single().SetActiveConfiguration(configurations[i]);

        var metadata = typeof(ProbexConfiguration).Assembly.GetCustomAttributes<AssemblyMetadataAttribute>();
        var activeName = metadata.FirstOrDefault(static data => data.Key == Key)?.Value;
        if (activeName != null) manager.ApplyBuildConfiguration(activeName);
    }

    private static Configuration CreateConfiguration(string name, bool showQA)
    {
        var configuration = new Configuration(Space, name, Values);
        Values.SetValue(ShowQA.Id, configuration, showQA);
        return configuration;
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
