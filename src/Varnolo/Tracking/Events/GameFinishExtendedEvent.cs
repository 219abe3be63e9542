using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Parameter = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking.Events;

/// <summary>Reports the details of a match after its end.</summary>
public sealed class GameFinishExtendedEvent(ParameterMap parameters) : AnalyticEvent(Constants.Events.GameFinishExtended, parameters)
{
    public GameFinishExtendedEvent(GameFinishExtendedEventData data) : this(SetParameters(data)) { }

    /// <summary>Converts the data to parameters. Missing values are left out.</summary>
    public static ParameterMap SetParameters(GameFinishExtendedEventData data)
    {
        ParameterMap parameters = [];
        AddSides(Parameter.Moves, data.Moves);
        AddSides(Parameter.Captures, data.Captures);
        AddSides(Parameter.ExtraMove, data.ExtraMove);
        AddSides(Parameter.MaxStreakMoves, data.MaxStreakMoves);
        AddPits(Parameter.BoardStateUser, data.BoardstateUser);
        AddPits(Parameter.BoardStateOpp, data.BoardstateOpp);
        AddPits(Parameter.BoardStateEndUser, data.BoardstateEndUser);
        AddPits(Parameter.BoardStateEndOpp, data.BoardstateEndOpp);
        if (data.KeepPlaying is { Count: > 0 } snapshots)
        {
            var stores = snapshots.Select(static snapshot => new JProperty(snapshot.Key, Pair(snapshot.Value, Parameter.UserScore, Parameter.OppScore)));
            parameters[Parameter.KeepPlaying] = ToText(new JObject(stores));
        }
        return parameters;

        void AddSides(string key, IReadOnlyDictionary<string, int>? counts)
        {
            if (counts is { Count: > 0 }) parameters[key] = ToText(Pair(counts, Parameter.User, Parameter.Opp));
        }

        void AddPits(string key, IReadOnlyList<int>? stones)
        {
            if (stones is { Count: > 0 }) parameters[key] = ToText(new JArray(stones));
        }
    }

    /// <summary>Returns the counts of both sides in a fixed order, for example {"user":3,"opp":5}.</summary>
    private static JObject Pair(IReadOnlyDictionary<string, int> counts, string first, string second) => new()
    {
        [first] = counts[first],
        [second] = counts[second],
    };

    private static string ToText(JToken json) => json.ToString(Formatting.None);
}

/// <summary>The details of a match. Counts have the keys "user" and "opp". Pits are listed from left to right, as seen by each side.</summary>
/// <param name="MaxStreakMoves">The highest number of moves in one turn.</param>
/// <param name="KeepPlaying">The stones in both stores ("U" and "O") each time the match was continued ("kp1" to "kp3").</param>
public sealed record GameFinishExtendedEventData(
    IReadOnlyDictionary<string, int>? Moves,
    IReadOnlyDictionary<string, int>? Captures,
    IReadOnlyDictionary<string, int>? ExtraMove,
    IReadOnlyDictionary<string, int>? MaxStreakMoves,
    IReadOnlyList<int>? BoardstateUser,
    IReadOnlyList<int>? BoardstateOpp,
    IReadOnlyList<int>? BoardstateEndUser,
    IReadOnlyList<int>? BoardstateEndOpp,
    IReadOnlyDictionary<string, IReadOnlyDictionary<string, int>>? KeepPlaying);
