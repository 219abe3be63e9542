using Newtonsoft.Json;
using Varnolo.Match.Duels;
using Varnolo.Online.Cloud;

namespace Varnolo.Online.Referee;

/// <summary>
/// How the cloud stores a match between two people: one document contains all random choices, and each accepted action has a numbered document below it.
/// </summary>
public static class DuelDocument
{
    public const string Duel = "PvP", FriendMatch = "PwF";

    internal const string
        Present = "Present", Rematch = "Rematch", Silent = "Silent",
        Mode = "mode", Room = "room", Rules = "rules", Board = "board", AfterDraw = "afterDraw", Boosts = "boosts",
        TargetScore = "targetScore", TurnSeconds = "turnSeconds", CreatedAt = "createdAt", StartsAt = "startsAt",
        Trophies = "trophies", Winner = "winner", EndedAt = "endedAt", Change = "change", Total = "total", Pays = "pays",
        Actions = "Actions";

    /// <summary>The fields with the ids of the two players.</summary>
    internal static readonly string[] PlayerFields = [FirestoreConstants.PlayerId1FieldName, FirestoreConstants.PlayerId2FieldName];

    /// <summary>The upper limit for trophies, in case a server sends more.</summary>
    public const int MaxTrophies = 1_000_000;

    /// <summary>The maximum number of actions in a match. Up to this limit, their numbers sort correctly as strings.</summary>
    internal const int MaxRecordLength = 1000;

    /// <summary>The maximum length of a match id, which keeps all paths within a match short enough. The cloud's own ids are half as long.</summary>
    internal const int MaxIdLength = 64;

    /// <summary>The maximum length of an action as JSON, which is enough for three player ids.</summary>
    internal const int LongestAction = 1000;

    public static CloudPath GetPath(string matchId) => CloudPath.Of(FirestoreConstants.ActiveGamesCollectionName, matchId);

    /// <summary>The collection of actions that the referee has accepted.</summary>
    public static CloudPath GetRecordPath(string matchId) => GetPath(matchId).Child(Actions);

    /// <summary>Returns the write that submits an action to the referee.</summary>
    public static DocumentWrite CreateActionWrite(string matchId, string player, int number, DuelAction action) =>
        CreateActionWrite(matchId, player, FormatNumber(number), JsonConvert.SerializeObject(action));

    /// <param name="name">The action's number or, on the older board, the hash of the board on which the move was made.</param>
    public static DocumentWrite CreateActionWrite(string matchId, string player, string name, string move) =>
        DocumentWrite.Set(GetPath(matchId).Child(player).Child(name), new Dictionary<string, object?> { [FirestoreConstants.MoveDataFieldName] = move });

    /// <summary>Returns the write that tells the opponent that the player has arrived, or is leaving.</summary>
    public static DocumentWrite CreatePresenceWrite(DuelTerms terms, string player, bool isPresent = true) =>
        CreatePresenceWrite(terms.MatchId, isFirst: player == terms.Player1, isPresent);

    /// <param name="isFirst">Whether this is the match's first player.</param>
    public static DocumentWrite CreatePresenceWrite(string matchId, bool isFirst, bool isPresent = true) =>
        DocumentWrite.Update(GetPath(matchId), new Dictionary<string, object?> { [GetIdField(isFirst) + Present] = isPresent });

    /// <summary>Whether the player has joined the match, and hasn't left it.</summary>
    public static bool IsPresent(CloudDocument match, DuelTerms terms, string player) =>
        ReadState(match, Present, terms, player) == true;

    /// <summary>Whether the player has left, or was silent for so long that the referee assumes so.</summary>
    public static bool HasLeft(CloudDocument match, DuelTerms terms, string player) =>
        ReadState(match, Present, terms, player) == false;

    /// <summary>The players who haven't reported that they are present.</summary>
    public static string[] FindAbsent(CloudDocument match)
    {
        var terms = ReadTerms(match);
        return Array.FindAll(terms.Players, player => !IsPresent(match, terms, player));
    }

    /// <summary>Returns the write that tells the opponent after the match whether the player wants a rematch.</summary>
    public static DocumentWrite CreateAnswerWrite(DuelTerms terms, string player, bool wantsRematch) =>
        DocumentWrite.Update(GetPath(terms.MatchId), new Dictionary<string, object?> { [GetStateField(Rematch, terms, player)] = wantsRematch });

    /// <returns>Null if the player hasn't answered yet.</returns>
    public static bool? ReadAnswer(CloudDocument match, DuelTerms terms, string player) => ReadState(match, Rematch, terms, player);

    /// <summary>Whether the match ended because the player stopped responding. They have most probably left.</summary>
    public static bool HasFallenSilent(CloudDocument match, DuelTerms terms, string player) =>
        ReadState(match, Silent, terms, player) == true;

    /// <exception cref="FormatException">The document isn't a match, or the match can't be played.</exception>
    public static DuelTerms ReadTerms(CloudDocument match)
    {
        var terms = new DuelTerms
        {
            MatchId = match.Id,
            Player1 = Get<string>(match, FirestoreConstants.PlayerId1FieldName),
            Player2 = Get<string>(match, FirestoreConstants.PlayerId2FieldName),
            StartingPlayer = Get<string>(match, FirestoreConstants.StartingPlayerIdFieldName),
            Rules = (int)Get<long>(match, Rules),
            Board = GetNumbers(match, Board),
            AfterDraw = GetNumbers(match, AfterDraw),
            Boosts1 = GetList<string>(match, $"{Boosts}1"),
            Boosts2 = GetList<string>(match, $"{Boosts}2"),
            TargetScore = (int)Get<long>(match, TargetScore),
            TurnSeconds = (float)Get<double>(match, TurnSeconds),
        };
        return terms.ArePlayable && match.Id.Length <= MaxIdLength ? terms : throw new FormatException($"Match {match.Id} is invalid");
    }

    /// <summary>Whether everything except the match's result has been deleted.</summary>
    public static bool HasOnlyResult(CloudDocument match) => match.Exists && !match.TryGet(Board, out _);

    public static bool IsFriendMatch(CloudDocument match) => match.TryGet<string>(Mode, out var mode) && mode == FriendMatch;

    /// <summary>When the first turn's clock starts.</summary>
    public static DateTime ReadStart(CloudDocument match) => Get<Timestamp>(match, StartsAt).ToDateTime();

    /// <summary>How many trophies the player had when the match was created.</summary>
    public static int ReadTrophies(CloudDocument match, DuelTerms terms, string player) =>
        ReadNumber(match, GetPlayerField(Trophies, terms, player), min: 0);

    /// <summary>Returns false if the document isn't an accepted action.</summary>
    public static bool TryReadAction(CloudDocument entry, out int number, out DuelAction action)
    {
        number = 0;
        action = null!;
        return int.TryParse(entry.Id, out number)
            && number is >= 0 and < MaxRecordLength
            && entry.TryGet<string>(FirestoreConstants.MoveDataFieldName, out var text)
            && TryParse(text, out action);
    }

    /// <summary>Whether the player gets trophies for a win. They don't if they have beaten this opponent too often today.</summary>
    public static bool PaysForWin(CloudDocument match, DuelTerms terms, string player) =>
        !match.TryGet<bool>(GetPlayerField(Pays, terms, player), out var pays) || pays;

    /// <summary>Returns the result, or null while the match goes on. A match that the cloud has lost is void, because nothing was booked for it.</summary>
    public static DuelResult? ReadResult(CloudDocument match)
    {
        if (!match.Exists) return DuelResult.Void;
        if (!match.TryGet<Timestamp>(EndedAt, out _)) return null;
        match.TryGet<string>(Winner, out var winner);
        return new DuelResult(winner, Get<string>(match, FirestoreConstants.PlayerId1FieldName), [ReadBooked(match, 1), ReadBooked(match, 2)]);
    }

    /// <summary>Returns the name of the document that contains the action with this number.</summary>
    internal static string FormatNumber(int number) => $"{number:D3}";

    internal static bool TryParse(string text, out DuelAction action)
    {
        try
        {
            action = JsonConvert.DeserializeObject<DuelAction>(text)!;
            // Only boost actions have a boost. Ignore one that was sent with any other action.
            if (action is { Boost: not null, Kind: not DuelActionKind.Boost }) action = action with { Boost = null };
        }
        catch (JsonException)
        {
            action = null!;
        }
        return action?.Player != null;
    }

    /// <summary>Returns the field that says whether a player is present, silent or wants a rematch, for example "player2Silent".</summary>
    internal static string GetStateField(string state, DuelTerms terms, string player) => GetIdField(isFirst: player == terms.Player1) + state;

    /// <summary>Returns the field for a value that the cloud has calculated for each player, for example "trophies2".</summary>
    internal static string GetPlayerField(string field, DuelTerms terms, string player) => player == terms.Player1 ? $"{field}1" : $"{field}2";

    private static string GetIdField(bool isFirst) => isFirst ? FirestoreConstants.PlayerId1FieldName : FirestoreConstants.PlayerId2FieldName;

    /// <returns>Null if nothing is known about this yet.</returns>
    private static bool? ReadState(CloudDocument match, string state, DuelTerms terms, string player) =>
        match.TryGet<bool>(GetStateField(state, terms, player), out var value) ? value : null;

    private static T Get<T>(CloudDocument match, string field) =>
        match.TryGet<T>(field, out var value) ? value : throw new FormatException($"Match {match.Id} has no {field}");

    private static (int Change, int Total) ReadBooked(CloudDocument match, int playerNumber) =>
        (ReadNumber(match, $"{Change}{playerNumber}", min: -MaxTrophies), ReadNumber(match, $"{Total}{playerNumber}", min: 0));

    /// <summary>Returns a number of trophies, or 0 if the match has none.</summary>
    private static int ReadNumber(CloudDocument match, string field, int min) =>
        match.TryGet<long>(field, out var value) ? (int)Math.Clamp(value, min, MaxTrophies) : 0;

    private static int[] GetNumbers(CloudDocument match, string field) =>
        Array.ConvertAll(GetList<long>(match, field), static number => (int)Math.Clamp(number, -1, int.MaxValue));

    private static T[] GetList<T>(CloudDocument match, string field)
    {
        var list = Get<IReadOnlyList<object?>>(match, field);
        return list.All(static item => item is T) ? [.. list.Cast<T>()] : throw new FormatException($"Match {match.Id} has an invalid {field}");
    }
}

/// <summary>How a match ended, and the trophies that the cloud booked for it.</summary>
/// <param name="Winner">Null for a void match, for example if one of the players never joined.</param>
/// <param name="Booked">For each player, the change in their trophies and the new total.</param>
public sealed record DuelResult(string? Winner, string Player1, IReadOnlyList<(int Change, int Total)> Booked)
{
    /// <summary>The result of a match that the cloud doesn't know.</summary>
    public static readonly DuelResult Void = new(null, "", [default, default]);

    public bool IsVoid => Winner == null;

    public (int Change, int Total) Of(string player) => Booked[player == Player1 ? 0 : 1];
}
