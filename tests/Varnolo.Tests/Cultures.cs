using System.Runtime.CompilerServices;
using Stagix;

namespace Varnolo.Tests;

/// <summary>
/// Lets the game remove the environment variable that disables culture data on many build machines, since many tests need this data.
/// The variable overrides the project's settings, so it must be removed before the runtime reads it.
/// </summary>
static class Cultures
{
    [ModuleInitializer]
    internal static void Allow() => _ = Icu.IsAvailable;
}
