using System.Runtime.CompilerServices;

namespace Varnolo.Tests;

/// <summary>
/// Removes the environment variable that disables culture data on many build machines, since half of these tests need this data.
/// The variable overrides the project's settings, so it must be removed before the runtime reads it.
/// </summary>
static class Cultures
{
    [ModuleInitializer]
    internal static void Allow() => Environment.SetEnvironmentVariable("DOTNET_SYSTEM_GLOBALIZATION_INVARIANT", null);
}
