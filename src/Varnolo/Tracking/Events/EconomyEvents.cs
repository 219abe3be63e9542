using Parameter = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking.Events;

/// <summary>Reported when the player's balance of a currency has changed.</summary>
public abstract class CurrencyEvent(string eventName, ParameterMap parameters) : AnalyticEvent(eventName, parameters)
{
    /// <summary>Converts the event's data to its parameters.</summary>
    public static ParameterMap SetParameters(EconomyTrackingEventData data) => new()
    {
        [EconomyTrackingConstants.Source] = data.Source,
        [EconomyTrackingConstants.DeltaAmount] = data.DeltaAmount,
        [EconomyTrackingConstants.NewAmount] = data.NewAmount,
        [EconomyTrackingConstants.GameMode] = data.GameMode,
        [EconomyTrackingConstants.GameNumber] = data.GameNumber,
    };
}

public sealed class CoinsEarnEvent(ParameterMap parameters) : CurrencyEvent(EconomyTrackingConstants.CoinsEarn, parameters)
{
    public CoinsEarnEvent(EconomyTrackingEventData data) : this(SetParameters(data)) { }
}

public sealed class CoinsSpendEvent(ParameterMap parameters) : CurrencyEvent(EconomyTrackingConstants.CoinsSpend, parameters)
{
    public CoinsSpendEvent(EconomyTrackingEventData data) : this(SetParameters(data)) { }
}

public sealed class GemsEarnEvent(ParameterMap parameters) : CurrencyEvent(EconomyTrackingConstants.GemsEarn, parameters)
{
    public GemsEarnEvent(EconomyTrackingEventData data) : this(SetParameters(data)) { }
}

public sealed class GemsSpendEvent(ParameterMap parameters) : CurrencyEvent(EconomyTrackingConstants.GemsSpend, parameters)
{
    public GemsSpendEvent(EconomyTrackingEventData data) : this(SetParameters(data)) { }
}

/// <summary>A change in the player's balance of a currency.</summary>
/// <param name="Source">The source, one of <see cref="EconomyTrackingConstants"/>.</param>
/// <param name="DeltaAmount">Positive for earnings, negative for spending.</param>
/// <param name="NewAmount">The balance afterwards.</param>
/// <param name="GameNumber">The saga level, or the number of games that the player has played in that mode.</param>
public sealed record EconomyTrackingEventData(string? Source, int DeltaAmount, int NewAmount, string? GameMode, int GameNumber);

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
    public const string ChestCosmetics = ChestPrefix + "cosmetics";
    public const string GamePvEEnd = "game_PvE_end";
    public const string GamePvPEnd = "game_PvP_end";
    public const string GamePvERvMultiply = "game_PvE_RV_multiply";
    public const string GameKeepPlaying = "game_keeplaying";
    public const string GameRoomCreate = "game_room_create";
    public const string GameLives = "game_lives_";

    /// <summary>The prefix of sources that are purchases. The product follows.</summary>
    public const string IapPrefix = "iap_";
    public const string IapGemBundle = IapPrefix + "GemBundle";
    public const string IapPiggyBank = IapPrefix + "piggyBank";
}

/// <summary>Reported when the player has earned something other than a currency.</summary>
internal sealed class RewardEarnedEvent(RewardEarnedEventData data) : AnalyticEvent(Constants.Events.RewardEarn, new()
{
    // The parameter's name is wrong, but analyses rely on it.
    ["gems"] = data.Type,
    [Parameter.RewardClass] = data.Class,
    [Parameter.RewardClassAdditional] = data.SourceAdditional,
    [Parameter.Source] = data.Source,
});

internal sealed record RewardEarnedEventData(string? Type, string? Class, string? Source, string? SourceAdditional);

/// <summary>Reported when the player has collected the gems from the multiplier mini-game.</summary>
public sealed class RVMiniGameMultiplierClaimedEvent(MiniGameEventData data) : AnalyticEvent(Constants.Events.RewardedMiniGameMultiplyGems, new()
{
    [Parameter.MiniGameSelectedMultiplier] = data.Multiplier,
    [Parameter.MiniGameTimeSpentInGame] = data.TimeSpent,
});

/// <param name="Multiplier">The number of gems that the player has won.</param>
/// <param name="TimeSpent">The time that the player took, from 0 to 59 seconds. Full minutes aren't counted.</param>
public sealed record MiniGameEventData(string? Multiplier, string? TimeSpent);
