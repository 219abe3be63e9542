namespace Varnolo.Match.Engine;

/// <summary>What the running match says of how it wants to be shown.</summary>
public static class MatchShowing
{
    /// <summary>Whether captures are pointed out before and while they happen.</summary>
    public static bool AreCapturesShown(this IVarnoloCoreService coreService) =>
        coreService.TryGetMatchModifier<CaptureModifier>(MatchModifierType.CaptureMode, out var capture) && capture.EnableHints;

    /// <summary>The speeds at which stones move in this match; without any of its own, the usual ones.</summary>
    public static StoneSpeedConfig GetStoneSpeed(this IVarnoloCoreService? coreService) =>
        coreService?.TryGetMatchModifier<StoneSpeedMatchModifier>(MatchModifierType.StoneSpeed, out var speed) == true ? speed.Config : StoneSpeedConfig.Default;
}
