using Newtonsoft.Json;
using P = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking.Events;

/// <summary>Reported when a game has been played to the end.</summary>
public sealed class GameFinishedEvent(ParameterMap parameters) : AnalyticEvent(Constants.Events.GameFinish, parameters)
{
    public GameFinishedEvent(GameFinishedEventData data) : this(SetParameters(data)) { }

    public static ParameterMap SetParameters(GameFinishedEventData data) => new(data.ToParameters(data.PerkEquipped))
    {
        [P.StarsGained] = data.StarsGained,
        [P.CoinsGained] = data.CoinsGained,
        [P.IsInfiniteLives] = data.IsInfiniteLives,
        [P.StreakNumber] = data.StreakNumber,
        [P.GameLoadingTime] = data.GameLoadingTime,
        [P.GameCount] = data.GameCount,
    };
}

/// <summary>Reported when the player has given up a game.</summary>
public sealed class GameQuitEvent(ParameterMap parameters) : AnalyticEvent(Constants.Events.GameQuit, parameters)
{
    public GameQuitEvent(GameQuitEventData data) : this(SetParameters(data)) { }

    public static ParameterMap SetParameters(GameQuitEventData data) => new(data.ToParameters(data.PerkEquiped))
    {
        [P.IsInfiniteLives] = data.IsInfiniteLives,
        [P.StreakNumber] = data.StreakNumber,
        [P.GameDurationS] = data.GameDurationTime,
        [P.GameCount] = data.GameCount,
    };
}

/// <summary>The data that is reported about both finished and abandoned games.</summary>
public abstract class GameEndEventData
{
    public string? GameMode { get; set; }
    public bool FirstMove { get; set; }
    public int MapLevel { get; set; }

    /// <summary>The outcome and score, formatted by <see cref="Pairs"/>.</summary>
    public string? GameOutcomeParameters { get; set; }
    public int PerkActivatedCount { get; set; }
    public string? BoostsActivated { get; set; }
    public string? GameId { get; set; }

    /// <summary>The opponent's id and perk, formatted by <see cref="Pairs"/>.</summary>
    public string? OpponentParameters { get; set; }
    public string? OpponentBoostsActivated { get; set; }
    public bool IsInfiniteLives { get; set; }
    public int? StreakNumber { get; set; }
    public int? GameCount { get; set; }

    internal ParameterMap ToParameters(string? perkEquipped) => new()
    {
        [P.GameMode] = GameMode,
        [P.FirstMove] = FirstMove,
        [P.PerkEquipped] = perkEquipped,
        [P.MapLevel] = MapLevel,
        [P.GameOutcome] = GameOutcomeParameters,
        [P.PerkActivatedCount] = PerkActivatedCount,
        [P.BoostsActivated] = BoostsActivated,
        [P.GameId] = GameId,
        [P.Opponent] = OpponentParameters,
        [P.OpponentBoostsActivated] = OpponentBoostsActivated,
    };

    /// <summary>Formats pairs as "[id, Ada];[perk_equipped, ]".</summary>
    internal static string Pairs(params ReadOnlySpan<(string Key, object? Value)> pairs) =>
        string.Join(';', pairs.ToArray().Select(static pair => $"[{pair.Key}, {ParameterMap.Format(pair.Value)}]"));

    private protected static string Opponent(string? id, string? perk, int perkActivatedCount) =>
        Pairs((P.ID, id), (P.PerkEquipped, perk), (P.PerkActivatedCount, perkActivatedCount));
}

/// <summary>The data of a finished game. Name the constructor's arguments, because many of them have the same type.</summary>
public sealed class GameFinishedEventData : GameEndEventData
{
    public GameFinishedEventData(
        string? gameMode, bool firstMove, int mapLevel, string? perkEquipped, string? gameOutcome, int playerScore, int opponentScore,
        int perkActivated, string? boostsActivated, int target, string? gameId, string? opponentId, string? opponentPerkEquipped,
        int opponentPerkActivatedCount, string? opponentBoostsActivated, int starsGained, int coinsGained, bool isInfiniteLives,
        int streakNumber, int gameLoadingTime, int gameCount)
    {
        GameMode = gameMode;
        FirstMove = firstMove;
        MapLevel = mapLevel;
        PerkEquipped = perkEquipped;
        PerkActivatedCount = perkActivated;
        BoostsActivated = boostsActivated;
        GameId = gameId;
        OpponentParameters = Opponent(opponentId, opponentPerkEquipped, opponentPerkActivatedCount);
        OpponentBoostsActivated = opponentBoostsActivated;
        StarsGained = starsGained;
        CoinsGained = coinsGained;
        IsInfiniteLives = isInfiniteLives;
        StreakNumber = streakNumber;
        GameLoadingTime = gameLoadingTime;
        GameCount = gameCount;
        RefreshGameOutcomeParameters(gameOutcome, playerScore, opponentScore, target);
    }

    public string? PerkEquipped { get; set; }
    public int? StarsGained { get; set; }
    public int? CoinsGained { get; set; }
    public int? GameLoadingTime { get; set; }

    public void RefreshGameOutcomeParameters(string? gameOutcome, int playerScore, int opponentScore, int target) =>
        GameOutcomeParameters = Pairs((P.Outcome, gameOutcome), (P.Score, $"user:{playerScore},opp:{opponentScore},target:{target}"));

    /// <summary>Serialises values of any type as JSON, under the name "game_outcome".</summary>
    public static string BuildJsonString(IReadOnlyDictionary<string, object?> values) =>
        JsonConvert.SerializeObject(new Dictionary<string, object> { [P.GameOutcome] = values });
}

/// <summary>The data of a game that the player has given up. Name the constructor's arguments, because many of them have the same type.</summary>
public sealed class GameQuitEventData : GameEndEventData
{
    public GameQuitEventData(
        string? gameMode, bool firstMove, int mapLevel, string? perkEquipped, string? gameScore, int perkActivated, string? boostsActivated,
        string? gameId, string? opponentId, string? opponentPerkEquipped, int opponentPerkActivatedCount, string? opponentBoostsActivated,
        bool isInfiniteLives, int streakNumber, int gameDurationTime, int gameCount)
    {
        GameMode = gameMode;
        FirstMove = firstMove;
        MapLevel = mapLevel;
        PerkEquiped = perkEquipped;
        GameOutcomeParameters = Pairs((P.Score, gameScore));
        PerkActivatedCount = perkActivated;
        BoostsActivated = boostsActivated;
        GameId = gameId;
        OpponentParameters = Opponent(opponentId, opponentPerkEquipped, opponentPerkActivatedCount);
        OpponentBoostsActivated = opponentBoostsActivated;
        IsInfiniteLives = isInfiniteLives;
        StreakNumber = streakNumber;
        GameDurationTime = gameDurationTime;
        GameCount = gameCount;
    }

    /// <summary>The same as <see cref="GameFinishedEventData.PerkEquipped"/>, in spite of the spelling.</summary>
    public string? PerkEquiped { get; set; }
    public int? GameDurationTime { get; set; }
}
