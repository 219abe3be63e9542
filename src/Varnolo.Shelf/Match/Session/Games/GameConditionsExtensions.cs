/*
 * Supplies conditions on GameParameters, such as those that decide which games a listener hears
 * about. Each one reads the parameters when it is invoked, not when it is created. The properties
 * capture nothing, while the methods capture the map or launcher to compare with.
 */
namespace Varnolo.Match.Session.Games;

/// <summary>Conditions that no listener in the game uses.</summary>
public static class GameConditionsExtensions
{
    extension(GameConditions)
    {
        public static GameParametersCondition IsNodeEnabled => static parameters => parameters.Node.Enabled;
        public static GameParametersCondition IsStarsEnabled => static parameters => parameters.Stars.Enabled;
        public static GameParametersCondition IsTimedTurnsEnabled => static parameters => parameters.TimedTurns.Enabled;
        // Parameters converted from a MatchParameters have this set only if the match has two or
        // more rounds.
        public static GameParametersCondition IsRoundBasedEnabled => static parameters => parameters.RoundBased.Enabled;
        public static GameParametersCondition IsRankedEnabled => static parameters => parameters.IsRanked;
        public static GameParametersCondition IsPowerupsEnabled => static parameters => parameters.Powerups.Enabled;
        public static GameParametersCondition IsLimitRematchEnabled => static parameters => parameters.LimitRematch.Enabled;
        public static GameParametersCondition IsEndGamePurchasingEnabled => static parameters => parameters.Purchasing.EndGamePurchasing;

        /// <summary>Selects games on this map.</summary>
        public static GameParametersCondition IsNodeManager(INodeManager nodeManager) =>
            parameters => parameters.Node.Enabled && parameters.Node.NodeManager == nodeManager;

        // Compares identity, so an equal but separate launcher doesn't match. Null selects games
        // without a launcher.
        public static GameParametersCondition IsLauncher(GameLauncher launcher) => parameters => ReferenceEquals(parameters.Launcher, launcher);
    }
}
