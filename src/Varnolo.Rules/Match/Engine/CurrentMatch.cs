using System.Diagnostics.CodeAnalysis;

namespace Varnolo.Match.Engine;

/// <summary>Reads the current match from the service that runs it. After a match, that's still the last one.</summary>
public static class CurrentMatch
{
    public static bool TryGetCurrentMatchData(this IVarnoloCoreService coreService, [NotNullWhen(true)] out MatchData? match)
    {
        match = coreService.LastGameMatchData;
        return match != null;
    }

    public static bool TryGetMatchParameters(this IVarnoloCoreService coreService, [NotNullWhen(true)] out MatchParameters? parameters)
    {
        parameters = coreService.LastGameMatchData?.MatchParameters;
        return parameters != null;
    }
}
