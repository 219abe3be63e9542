using P = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking.Events;

/// <summary>Reports the details of a match after its end.</summary>
public sealed class GameFinishExtendedEvent(ParameterMap parameters) : AnalyticEvent(Constants.Events.GameFinishExtended, parameters)
{
    public GameFinishExtendedEvent(GameFinishExtendedEventData data) : this(SetParameters(data)) { }

    /// <summary>Converts the data to parameters. Missing values are left out.</summary>
    public static ParameterMap SetParameters(GameFinishExtendedEventData data)
    {
        ParameterMap parameters = [];
        Add(P.Moves, data.Moves, Sides);
        Add(P.Captures, data.Captures, Sides);
        Add(P.ExtraMove, data.ExtraMove, Sides);
        Add(P.MaxStreakMoves, data.MaxStreakMoves, Sides);
        Add(P.BoardStateUser, data.BoardstateUser, Pits);
        Add(P.BoardStateOpp, data.BoardstateOpp, Pits);
        Add(P.BoardStateEndUser, data.BoardstateEndUser, Pits);
        Add(P.BoardStateEndOpp, data.BoardstateEndOpp, Pits);
        Add(P.KeepPlaying, data.KeepPlaying, Stores);
        return parameters;

        void Add<T>(string key, IReadOnlyCollection<T>? values, Func<IReadOnlyCollection<T>, string> render)
        {
            if (values is { Count: > 0 }) parameters[key] = render(values);
        }
    }

    private static string Sides(IReadOnlyCollection<KeyValuePair<string, int>> counts) => Pair((IReadOnlyDictionary<string, int>)counts, P.User, P.Opp);

    private static string Pits(IReadOnlyCollection<int> stones) => $"[{string.Join(',', stones)}]";

    private static string Stores(IReadOnlyCollection<KeyValuePair<string, IReadOnlyDictionary<string, int>>> snapshots) =>
        $"{{{string.Join(',', snapshots.Select(static snapshot => $"\"{snapshot.Key}\":{Pair(snapshot.Value, P.UserScore, P.OppScore)}"))}}}";

    private static string Pair(IReadOnlyDictionary<string, int> counts, string first, string second) =>
        $"{{\"{first}\":{counts[first]},\"{second}\":{counts[second]}}}";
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
