namespace Varnolo.Core;

/// <summary>Whether this build has the tools for testers: cheats, a test store and the debug overlay.</summary>
public static class TesterBuild
{
#if TESTER_BUILD
    public static bool IsOn => true;
#else
    public static bool IsOn => false;
#endif
}
