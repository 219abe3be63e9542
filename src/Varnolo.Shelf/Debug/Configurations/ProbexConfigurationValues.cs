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
        // A table with a single value, and a single column for this build's configuration.
        var table = new ValueConfigurationItem("Values");
        var configuration = new Configuration("Build", ProbexConfiguration.Name ?? "", table);
        table.SetValue(id, configuration, ProbexConfiguration.MayShowQA);
        // Selects the column, from which the value is then read.
        configuration.ApplyConfiguration();
        return new Configurable(table, id);
    }
}
