/*
 * Turns the data of a finished or an abandoned game into the parameters of an analytics event. The
 * constructors of the two data records format the score and the opponent as text and hand it to
 * GameEndEventData, which holds what both kinds of game have in common. An event built from such a
 * record calls its SetParameters, which starts from the shared parameters of ToParameters and then
 * adds its own. The text is therefore made when the record is created, and the parameters only
 * when the event is.
 */
using Parameter = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking.Events;

/// <summary>Reported when a game has been played to the end.</summary>
public sealed class GameFinishedEvent(ParameterMap parameters) : AnalyticEvent(Constants.Events.GameFinish, parameters)
{
    /// <summary>
    /// SetParameters is static because it runs in this constructor's initializer, before there is
    /// an instance, and the primary constructor needs the finished map.
    /// </summary>
    public GameFinishedEvent(GameFinishedEventData data) : this(SetParameters(data)) { }

    /// <summary>Returns the data as the event's parameters.</summary>
    public static ParameterMap SetParameters(GameFinishedEventData data) => new(data.ToParameters(data.PerkEquipped))
    {
        [Parameter.StarsGained] = data.StarsGained,
        [Parameter.CoinsGained] = data.CoinsGained,
        [Parameter.IsInfiniteLives] = data.IsInfiniteLives,
        [Parameter.StreakNumber] = data.StreakNumber,
        [Parameter.GameLoadingTime] = data.GameLoadingTime,
        [Parameter.GameCount] = data.GameCount,
    };
}

/// <summary>Reported when the player has given up a game.</summary>
public sealed class GameQuitEvent(ParameterMap parameters) : AnalyticEvent(Constants.Events.GameQuit, parameters)
{
    /// <summary>
    /// Unlike a finished game, an abandoned one reports its duration, but no stars, coins or
    /// loading time.
    /// </summary>
    public GameQuitEvent(GameQuitEventData data) : this(SetParameters(data)) { }

    /// <summary>Returns the data as the event's parameters.</summary>
    public static ParameterMap SetParameters(GameQuitEventData data) => new(data.ToParameters(data.PerkEquiped))
    {
        [Parameter.IsInfiniteLives] = data.IsInfiniteLives,
        [Parameter.StreakNumber] = data.StreakNumber,
        [Parameter.GameDurationS] = data.GameDurationTime,
        [Parameter.GameCount] = data.GameCount,
    };
}

/// <summary>The data that is reported about both finished and abandoned games.</summary>
/// <param name="GameOutcomeParameters">The outcome and the score, formatted by <see cref="Pairs"/>.</param>
/// <param name="OpponentParameters">The opponent's id and perk, formatted by <see cref="Pairs"/>.</param>
public abstract record GameEndEventData(
    string? GameMode, bool FirstMove, int MapLevel, string? GameOutcomeParameters, int PerkActivatedCount, string? BoostsActivated, string? GameId,
    string? OpponentParameters, string? OpponentBoostsActivated, bool IsInfiniteLives, int? StreakNumber, int? GameCount)
{
    /// <summary>
    /// Declared again to make it settable, as a positional property of a record is otherwise
    /// init-only. The initializer takes the text that the derived record passes to the constructor.
    /// It isn't formatted again later, so a copy made by "with" and a different score keeps the old
    /// text unless this is set too. Set it before the event is created, because ToParameters reads
    /// it then.
    /// </summary>
    public string? GameOutcomeParameters { get; set; } = GameOutcomeParameters;

    /// <summary>
    /// The perk is an argument because the derived records spell that property differently.
    /// IsInfiniteLives, StreakNumber and GameCount aren't added here although this record has them,
    /// so SetParameters of each event must add them.
    /// </summary>
    internal ParameterMap ToParameters(string? perkEquipped) => new()
    {
        [Parameter.GameMode] = GameMode,
        [Parameter.FirstMove] = FirstMove,
        [Parameter.PerkEquipped] = perkEquipped,
        [Parameter.MapLevel] = MapLevel,
        [Parameter.GameOutcome] = GameOutcomeParameters,
        [Parameter.PerkActivatedCount] = PerkActivatedCount,
        [Parameter.BoostsActivated] = BoostsActivated,
        [Parameter.GameId] = GameId,
        [Parameter.Opponent] = OpponentParameters,
        [Parameter.OpponentBoostsActivated] = OpponentBoostsActivated,
    };

    /// <summary>Formats pairs as "[id, Ada];[perk_equipped, ]".</summary>
    internal static string Pairs(params ReadOnlySpan<(string Key, object? Value)> pairs) =>
        string.Join(';', pairs.ToArray().Select(static pair => $"[{pair.Key}, {ParameterMap.Format(pair.Value)}]"));

    /// <summary>
    /// Gives three pairs in a fixed order, even without an opponent: a null id or perk leaves the
    /// place after the comma empty, and the count is then whatever the caller passed, such as 0.
    /// </summary>
    private protected static string DescribeOpponent(string? id, string? perk, int perkActivatedCount) =>
        Pairs((Parameter.ID, id), (Parameter.PerkEquipped, perk), (Parameter.PerkActivatedCount, perkActivatedCount));
}

/// <summary>
/// The scores, the target and the opponent's details reach the event only as text, through the two
/// formatted arguments for the base record.
/// </summary>
public sealed record GameFinishedEventData(
    string? GameMode, bool FirstMove, int MapLevel, string? PerkEquipped, string? GameOutcome, int PlayerScore, int OpponentScore,
    int PerkActivatedCount, string? BoostsActivated, int Target, string? GameId, string? OpponentId, string? OpponentPerkEquipped,
    int OpponentPerkActivatedCount, string? OpponentBoostsActivated, int? StarsGained, int? CoinsGained, bool IsInfiniteLives,
    int? StreakNumber, int? GameLoadingTime, int? GameCount)
    : GameEndEventData(
        GameMode, FirstMove, MapLevel,
        GameOutcomeParameters: DescribeOutcome(GameOutcome, PlayerScore, OpponentScore, Target),
        PerkActivatedCount, BoostsActivated, GameId,
        OpponentParameters: DescribeOpponent(OpponentId, OpponentPerkEquipped, OpponentPerkActivatedCount),
        OpponentBoostsActivated, IsInfiniteLives, StreakNumber, GameCount)
{
    /// <summary>
    /// The scores 30 and 18 with a target of 25 become the single value "user:30,opp:18,target:25"
    /// in the second pair. Its commas have no space after them, unlike the one between a key and
    /// its value.
    /// </summary>
    internal static string DescribeOutcome(string? gameOutcome, int playerScore, int opponentScore, int target) =>
        Pairs((Parameter.Outcome, gameOutcome), (Parameter.Score, $"user:{playerScore},opp:{opponentScore},target:{target}"));
}

/// <param name="PerkEquiped">The same as <see cref="GameFinishedEventData.PerkEquipped"/>, in spite of the spelling.</param>
public sealed record GameQuitEventData(
    string? GameMode, bool FirstMove, int MapLevel, string? PerkEquiped, string? GameScore, int PerkActivatedCount, string? BoostsActivated,
    string? GameId, string? OpponentId, string? OpponentPerkEquipped, int OpponentPerkActivatedCount, string? OpponentBoostsActivated,
    bool IsInfiniteLives, int? StreakNumber, int? GameDurationTime, int? GameCount)
    : GameEndEventData(
        GameMode, FirstMove, MapLevel,
        GameOutcomeParameters: Pairs((Parameter.Score, GameScore)),
        PerkActivatedCount, BoostsActivated, GameId,
        OpponentParameters: DescribeOpponent(OpponentId, OpponentPerkEquipped, OpponentPerkActivatedCount),
        OpponentBoostsActivated, IsInfiniteLives, StreakNumber, GameCount);
