namespace Varnolo.Core;

/// <summary>Whether this build has the tools of testers: cheats, stand-ins that do as they are told, the debug overlay.</summary>
public static class TesterBuild
{
#if TESTER_BUILD
    public static bool IsOn => true;
#else
    public static bool IsOn => false;
#endif
}
