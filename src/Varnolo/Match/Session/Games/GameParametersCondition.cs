/*
 * Conditions look only at a game's parameters, so GameModeManager can store one with each listener
 * and use it to choose whom to notify about a game.
 */
namespace Varnolo.Match.Session.Games;

/// <summary>Selects the games that a listener is notified about.</summary>
public delegate bool GameParametersCondition(GameParameters parameters);

public static class GameConditions
{
    public static readonly GameParametersCondition IsBuffsEnabled = static parameters => parameters.HasBuffs;
    public static readonly GameParametersCondition IsInGamePurchasingEnabled = static parameters => parameters.Purchasing.InGamePurchasing;

    public static GameParametersCondition IsType(GameType type) => parameters => parameters.Type == type;
}
