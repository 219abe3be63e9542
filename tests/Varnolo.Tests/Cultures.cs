using System.Runtime.CompilerServices;

namespace Varnolo.Tests;

/// <summary>
/// Many a machine for builds asks all programs to do without the rules of languages, which are half of what is tested here.
/// The variable wins over whatever a project says, so it goes before anybody has read it.
/// </summary>
static class Cultures
{
    [ModuleInitializer]
    internal static void Allow() => Environment.SetEnvironmentVariable("DOTNET_SYSTEM_GLOBALIZATION_INVARIANT", null);
}
