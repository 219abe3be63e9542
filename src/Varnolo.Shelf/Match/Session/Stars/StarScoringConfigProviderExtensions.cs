/*
 * Returns the provider's current Data, read anew at each call.
 */
namespace Varnolo.Match.Session.Stars;

internal static class StarScoringConfigProviderExtensions
{
    public static StarScoringData GetScoringConfig(this StarScoringConfigProvider scoring) => scoring.Data;
}
