namespace Varnolo.Debug.Configurations;

/// <summary>Makes the game's own configuration readable as a <see cref="Configurable"/>.</summary>
internal static class ProbexConfigurationValues
{
    private static readonly Configurable ShowQAValue = CreateShowQA();

    extension(ProbexConfiguration)
    {
        /// <summary>Whether testers get their tools, as true or false.</summary>
        public static Configurable ShowQA => ShowQAValue;
    }

    private static Configurable CreateShowQA()
    {
        const string id = "showQA";
        var values = new ValueConfigurationItem("Values");
        var configuration = new Configuration("Build", ProbexConfiguration.Name ?? "", values);
        values.SetValue(id, configuration, ProbexConfiguration.MayShowQA);
        configuration.ApplyConfiguration();
        return new Configurable(values, id);
    }
}
