using P = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking.Events;

// These events can be created directly from their record. AnalyticEventFactory instead converts the record with SetParameters, adds the player's data, and
// passes the result to the first constructor.

public sealed class CoinsEarnEvent(ParameterMap parameters) : AnalyticEvent(EconomyTrackingConstants.CoinsEarn, parameters)
{
    public CoinsEarnEvent(EconomyTrackingEventData data) : this(SetParameters(data)) { }

    public static ParameterMap SetParameters(EconomyTrackingEventData data) => data.ToParameters();
}

public sealed class CoinsSpendEvent(ParameterMap parameters) : AnalyticEvent(EconomyTrackingConstants.CoinsSpend, parameters)
{
    public CoinsSpendEvent(EconomyTrackingEventData data) : this(SetParameters(data)) { }

    public static ParameterMap SetParameters(EconomyTrackingEventData data) => data.ToParameters();
}

public sealed class GemsEarnEvent(ParameterMap parameters) : AnalyticEvent(EconomyTrackingConstants.GemsEarn, parameters)
{
    public GemsEarnEvent(EconomyTrackingEventData data) : this(SetParameters(data)) { }

    public static ParameterMap SetParameters(EconomyTrackingEventData data) => data.ToParameters();
}

public sealed class GemsSpendEvent(ParameterMap parameters) : AnalyticEvent(EconomyTrackingConstants.GemsSpend, parameters)
{
    public GemsSpendEvent(EconomyTrackingEventData data) : this(SetParameters(data)) { }

    public static ParameterMap SetParameters(EconomyTrackingEventData data) => data.ToParameters();
}

/// <summary>A change in the player's balance of a currency.</summary>
/// <param name="Source">The source, one of <see cref="EconomyTrackingConstants"/>.</param>
/// <param name="DeltaAmount">Positive for earnings, negative for spending.</param>
/// <param name="NewAmount">The balance afterwards.</param>
/// <param name="GameNumber">The saga level, or the number of games that the player has played in that mode.</param>
public sealed record EconomyTrackingEventData(string? Source, int DeltaAmount, int NewAmount, string? GameMode, int GameNumber)
{
    internal ParameterMap ToParameters() => new()
    {
        [EconomyTrackingConstants.Source] = Source,
        [EconomyTrackingConstants.DeltaAmount] = DeltaAmount,
        [EconomyTrackingConstants.NewAmount] = NewAmount,
        [EconomyTrackingConstants.GameMode] = GameMode,
        [EconomyTrackingConstants.GameNumber] = GameNumber,
    };
}

public static class EconomyTrackingConstants
{
    public const string GemsEarn = "ge_gems_earn";
    public const string GemsSpend = "ge_gems_spend";
    public const string CoinsEarn = "ge_coins_earn";
    public const string CoinsSpend = "ge_coins_spend";

    public const string Source = "source";
    public const string DeltaAmount = "delta_amount";
    public const string NewAmount = "new_amount";
    public const string GameMode = "game_mode";
    public const string GameNumber = "game_number";

    /// <summary>The prefix of sources that are chests. The chest's type follows.</summary>
    public const string ChestPrefix = "chest_";
    public const string ChestCosmetics = "chest_cosmetics";
    public const string GamePvEEnd = "game_PvE_end";
    public const string GamePvPEnd = "game_PvP_end";
    public const string GamePvERvMultiply = "game_PvE_RV_multiply";
    public const string GameKeepPlaying = "game_keeplaying";
    public const string GameRoomCreate = "game_room_create";
    public const string GameLives = "game_lives_";

    /// <summary>The prefix of sources that are purchases. The product follows.</summary>
    public const string IapPrefix = "iap_";
    public const string IapGemBundle = "iap_GemBundle";
    public const string IapPiggyBank = "iap_piggyBank";
}

/// <summary>Reported when the player has earned something other than a currency. The parameter "gems" contains the type of the reward.</summary>
internal sealed class RewardEarnedEvent(RewardEarnedEventData data) : AnalyticEvent(Constants.Events.RewardEarn, new()
{
    ["gems"] = data.Type,
    [P.RewardClass] = data.Class,
    [P.RewardClassAdditional] = data.SourceAdditional,
    [P.Source] = data.Source,
});

internal sealed record RewardEarnedEventData(string? Type, string? Class, string? Source, string? SourceAdditional);

/// <summary>Reported when the player has collected the gems from the multiplier mini-game.</summary>
public sealed class RVMiniGameMultiplierClaimedEvent(MiniGameEventData data) : AnalyticEvent(Constants.Events.RewardedMiniGameMultiplyGems, new()
{
    [P.MiniGameSelectedMultiplier] = data.Multiplier,
    [P.MiniGameTimeSpentInGame] = data.TimeSpent,
});

/// <param name="Multiplier">The number of gems, despite the name.</param>
/// <param name="TimeSpent">Only the seconds part of the time, without the full minutes.</param>
public sealed record MiniGameEventData(string? Multiplier, string? TimeSpent);
