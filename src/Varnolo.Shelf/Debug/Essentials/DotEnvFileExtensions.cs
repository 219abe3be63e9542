namespace Varnolo.Debug.Essentials;

/// <summary>Members of <see cref="DotEnvFile"/> that the game doesn't use.</summary>
internal static partial class DotEnvFileExtensions
{
    extension(DotEnvFile)
    {
        public static void InjectIntoEnvironment(
            IReadOnlyDictionary<string, string> variables, EnvironmentVariableTarget target = EnvironmentVariableTarget.Process)
        {
            foreach (var (name, value) in variables) Environment.SetEnvironmentVariable(name, value, target);
        }

        public static void RemoveFromEnvironment(
            IReadOnlyDictionary<string, string> variables, EnvironmentVariableTarget target = EnvironmentVariableTarget.Process)
        {
            foreach (var name in variables.Keys) Environment.SetEnvironmentVariable(name, null, target);
        }
    }
}
