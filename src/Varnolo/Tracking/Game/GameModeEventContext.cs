/*
 * Builds the records that the start, finish and quit events of a game carry. GameModeEventContext
 * looks up a strategy by game type and passes the call on; for a start it then adds the cosmetics
 * to the returned record. The three concrete strategies contain no logic: each passes four flags
 * to GameModeEventStrategy, which fills in the records and puts 0, null or false where a flag
 * rules a value out. Nothing about a game is stored here. Perk and boost counts are read from the
 * activity tracker during the call, so a record must be built before the tracker is reset for the
 * next game.
 */
using Varnolo.Match.Session;
using Varnolo.Tracking.Events;

namespace Varnolo.Tracking.Game;

/// <summary>Creates the data for the events at the start and end of a game of any type. Throws for types that aren't reported.</summary>
internal sealed class GameModeEventContext
{
    /// <summary>
    /// This table decides which game types can be reported, so a new type needs an entry here
    /// before any of the three Create methods accepts it. The strategies hold nothing but their
    /// flags, so one instance of each serves game after game.
    /// </summary>
    private readonly Dictionary<GameType, IGameModeEventStrategy> _strategies = new()
    {
        [GameType.PwF] = new PwfGameModeEventStrategy(),
        [GameType.PvP] = new PvpGameModeEventStrategy(),
        [GameType.Saga] = new PveGameModeEventStrategy(),
    };

    /// <summary>Creates the data for the start of a game. The last four parameters are the cosmetics that the player owns and uses, as strings.</summary>
    public GameStartEventData CreateGameStartEvent(
        GameType type, string? gameId, IGameActivityTrackerService activity, IPlayerFacts player,
        string boardCollectibles = "", string stoneCollectibles = "", string boardEquipped = "", string stoneEquipped = "") =>
        Find(type).CreateGameStartEventData(type, gameId, activity, player) with
        {
            BoardOwnership = boardCollectibles,
            StoneOwnership = stoneCollectibles,
            BoardEquipped = boardEquipped,
            StoneEquipped = stoneEquipped,
        };

    /// <summary>
    /// Result, scores, stars and coins come from the ending, while first move, perk, target and
    /// usage counts come from the tracker. Both must therefore describe the same game.
    /// </summary>
    public GameFinishedEventData CreateGameFinishedEvent(GameEnding ending, IGameActivityTrackerService activity, IPlayerFacts player) =>
        Find(ending.Type).CreateGameFinishedEventData(ending, activity, player);

    /// <summary>
    /// GameTracking chooses this instead of the finished event when the game was forfeited. The
    /// record has no outcome, stars or coins.
    /// </summary>
    public GameQuitEventData CreateGameQuitEvent(GameEnding ending, IGameActivityTrackerService activity, IPlayerFacts player) =>
        Find(ending.Type).CreateGameQuitEventData(ending, activity, player);

    /// <summary>
    /// GetValueOrDefault gives null for a missing type, which lets the exception name the type
    /// instead of being a plain missing-key error.
    /// </summary>
    private IGameModeEventStrategy Find(GameType type) =>
        _strategies.GetValueOrDefault(type) ?? throw new InvalidOperationException($"Unsupported game type: {type}");
}

/// <summary>
/// The start method takes the type and id separately because no GameEnding exists yet; the other
/// two read them from the ending.
/// </summary>
internal interface IGameModeEventStrategy
{
    GameStartEventData CreateGameStartEventData(GameType type, string? gameId, IGameActivityTrackerService activity, IPlayerFacts player);
    GameFinishedEventData CreateGameFinishedEventData(GameEnding ending, IGameActivityTrackerService activity, IPlayerFacts player);
    GameQuitEventData CreateGameQuitEventData(GameEnding ending, IGameActivityTrackerService activity, IPlayerFacts player);
}

/// <summary>A level on the map, against a character.</summary>
internal sealed class PveGameModeEventStrategy() : GameModeEventStrategy(knowsOpponent: false, earnsStars: true, earnsCoins: true, costsLives: true);

/// <summary>A match against an online opponent.</summary>
internal sealed class PvpGameModeEventStrategy() : GameModeEventStrategy(knowsOpponent: true, earnsStars: false, earnsCoins: true, costsLives: true);

/// <summary>A match against a friend, which costs and earns nothing.</summary>
internal sealed class PwfGameModeEventStrategy() : GameModeEventStrategy(knowsOpponent: true, earnsStars: false, earnsCoins: false, costsLives: false);

/// <param name="knowsOpponent">Whether to report data about the opponent.</param>
internal abstract class GameModeEventStrategy(bool knowsOpponent, bool earnsStars, bool earnsCoins, bool costsLives) : IGameModeEventStrategy
{
    /// <summary>
    /// The cosmetic fields are left at their defaults here, and CreateGameStartEvent sets them on a
    /// copy. MapLevel is the player's next level whatever the game type, so a match against a
    /// friend carries it too.
    /// </summary>
    public GameStartEventData CreateGameStartEventData(GameType type, string? gameId, IGameActivityTrackerService activity, IPlayerFacts player) =>
        new(
            GameMode: type.ToString(),
            FirstMove: activity.IsFirstMove,
            MapLevel: player.NextLevel,
            PerkEquipped: activity.PerkEquipped,
            GameId: gameId,
            IsInfiniteLives: player.HasInfiniteLives);

    /// <summary>
    /// The flags shape the result. With 2 stars, 50 coins and infinite lives, a Saga ending gives
    /// 2, 50 and true, with null, 0 and null for the opponent's id, perk count and boosts. The same
    /// ending as PwF gives 0, 0 and false, but with the opponent's data. OpponentPerkEquipped is
    /// null in each mode, as the tracker holds only the local player's perk.
    /// </summary>
    public GameFinishedEventData CreateGameFinishedEventData(GameEnding ending, IGameActivityTrackerService activity, IPlayerFacts player) => new(
        GameMode: ending.Type.ToString(),
        FirstMove: activity.IsFirstMove,
        MapLevel: player.NextLevel,
        PerkEquipped: activity.PerkEquipped,
        GameOutcome: ending.IsWon ? "win" : "loss",
        PlayerScore: ending.PlayerScore,
        OpponentScore: ending.OpponentScore,
        PerkActivatedCount: activity.PerkCount,
        BoostsActivated: activity.BoostCount,
        Target: activity.Target,
        GameId: ending.GameId,
        OpponentId: knowsOpponent ? activity.OpponentId : null,
        OpponentPerkEquipped: null,
        OpponentPerkActivatedCount: knowsOpponent ? activity.OpponentPerkCount : 0,
        OpponentBoostsActivated: knowsOpponent ? activity.OpponentBoostCount : null,
        StarsGained: earnsStars ? ending.Stars : 0,
        CoinsGained: earnsCoins ? ending.CoinsEarned : 0,
        IsInfiniteLives: costsLives && player.HasInfiniteLives,
        // Not measured, but part of every report.
        StreakNumber: 0,
        GameLoadingTime: 0,
        GameCount: 0);

    /// <summary>
    /// Applies the opponent and lives flags as the finished event does. GameScore stays empty in
    /// these modes, so the scores in the ending are not reported for a forfeited game.
    /// </summary>
    public GameQuitEventData CreateGameQuitEventData(GameEnding ending, IGameActivityTrackerService activity, IPlayerFacts player) => new(
        GameMode: ending.Type.ToString(),
        FirstMove: activity.IsFirstMove,
        MapLevel: player.NextLevel,
        PerkEquiped: activity.PerkEquipped,
        GameScore: "",
        PerkActivatedCount: activity.PerkCount,
        BoostsActivated: activity.BoostCount,
        GameId: ending.GameId,
        OpponentId: knowsOpponent ? activity.OpponentId : null,
        OpponentPerkEquipped: null,
        OpponentPerkActivatedCount: knowsOpponent ? activity.OpponentPerkCount : 0,
        OpponentBoostsActivated: knowsOpponent ? activity.OpponentBoostCount : null,
        IsInfiniteLives: costsLives && player.HasInfiniteLives,
        // Not measured, but part of every report.
        StreakNumber: 0,
        GameDurationTime: 0,
        GameCount: 0);
}
