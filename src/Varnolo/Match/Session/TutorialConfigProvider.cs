using System.Diagnostics.CodeAnalysis;
using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Match.Engine;

namespace Varnolo.Match.Session;

/// <summary>
/// The lessons that are played on the board. Each row has the steps and, if
/// needed, a board. Everything else is taken from the level's own match.
/// </summary>
public interface ITutorialConfigProvider : IRemoteConfigDataProvider<TutorialConfigData>
{
    /// <summary>Finds a lesson by its key. The parameters are a new object each time, with only the values that the row defines.</summary>
    bool TryGetTutorialMatchParametersByBoardRuleKey(string? boardRuleKey, [NotNullWhen(true)] out MatchParameters? matchParameters);
    List<string> GetAllTutorialKeys();
}

internal sealed class TutorialConfigProvider : RemoteConfig<TutorialConfigProvider, TutorialConfigData>, ITutorialConfigProvider
{
    private TutorialConfigProvider() { }

    protected override string DataPath => "Data/InGameTutorial";
    protected override string RemoteConfigPath => "inGameTutorial";

    public bool TryGetTutorialMatchParametersByBoardRuleKey(string? boardRuleKey, [NotNullWhen(true)] out MatchParameters? matchParameters)
    {
        var row = Data.TutorialMatches?.Find(match => match.BoardRuleKey == boardRuleKey);
        matchParameters = row?.MatchParameters?.ConvertToMatchParameters();
        return matchParameters != null;
    }

    public List<string> GetAllTutorialKeys() => [.. (Data.TutorialMatches ?? []).Select(static match => match.BoardRuleKey ?? "")];
}

public sealed class TutorialConfigData
{
    [JsonProperty("tutorialMatches")] public List<TutorialMatchConfig>? TutorialMatches { get; init; }
}

public sealed class TutorialMatchConfig
{
    /// <summary>The key of the rule, boost or perk that the lesson teaches.</summary>
    [JsonProperty("boardRuleKey")] public string? BoardRuleKey { get; init; }
    [JsonProperty("matchParameters")] public TutorialMatchParametersData? MatchParameters { get; init; }
}
