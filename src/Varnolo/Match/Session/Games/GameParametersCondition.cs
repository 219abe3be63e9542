namespace Varnolo.Match.Session.Games;

/// <summary>Selects the games that a listener is notified about.</summary>
public delegate bool GameParametersCondition(GameParameters parameters);

public static class GameConditions
{
    public static readonly GameParametersCondition IsNodeEnabled = static parameters => parameters.Node.Enabled;
    public static readonly GameParametersCondition IsStarsEnabled = static parameters => parameters.Stars.Enabled;
    public static readonly GameParametersCondition IsTimedTurnsEnabled = static parameters => parameters.TimedTurns.Enabled;
    public static readonly GameParametersCondition IsRoundBasedEnabled = static parameters => parameters.RoundBased.Enabled;
    public static readonly GameParametersCondition IsRankedEnabled = static parameters => parameters.IsRanked;
    public static readonly GameParametersCondition IsPowerupsEnabled = static parameters => parameters.Powerups.Enabled;
    public static readonly GameParametersCondition IsBuffsEnabled = static parameters => parameters.HasBuffs;
    public static readonly GameParametersCondition IsLimitRematchEnabled = static parameters => parameters.LimitRematch.Enabled;
    public static readonly GameParametersCondition IsInGamePurchasingEnabled = static parameters => parameters.Purchasing.InGamePurchasing;
    public static readonly GameParametersCondition IsEndGamePurchasingEnabled = static parameters => parameters.Purchasing.EndGamePurchasing;

    public static GameParametersCondition IsType(GameType type) => parameters => parameters.Type == type;

    /// <summary>Selects games on this map.</summary>
    public static GameParametersCondition IsNodeManager(INodeManager nodeManager) =>
        parameters => parameters.Node.Enabled && parameters.Node.NodeManager == nodeManager;

    public static GameParametersCondition IsLauncher(GameLauncher launcher) => parameters => ReferenceEquals(parameters.Launcher, launcher);
}
