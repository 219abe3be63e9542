/*
 * Names two goal overrides as constant strings equal to their identifiers.
 */
namespace Varnolo.Match.Engine;

internal static class RoundGoalOverrideType
{
    public const string ExtraTurnGoal = "ExtraTurnGoal";
    public const string CaptureGoal = "CaptureGoal";
}
