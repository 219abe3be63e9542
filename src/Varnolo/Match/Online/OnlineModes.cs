using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Duels;
using Varnolo.Ui.Navigation;

namespace Varnolo.Match.Online;

/// <summary>
/// Decides whether online modes are unlocked: the feature must be enabled, and the
/// player must have reached its level. Also tells screens how many stones win a duel.
/// </summary>
internal sealed partial class OnlineModes() : BaseService(autoInitialize: false)
{
    private const string PvPLevelId = "pvpUnlocked", PwFLevelId = "playWithFriendsUnlock";

    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial INextLevelProvider NextLevelProvider { get; }

    /// <summary>The level that unlocks duels. Static, so that screens can use it before duels have been set up.</summary>
    public static int PvPLevel => FeaturesConfig.Instance.GetFeatureNumber(PvPLevelId);

    /// <summary>The level that unlocks matches with friends.</summary>
    public static int PwFLevel => FeaturesConfig.Instance.GetFeatureNumber(PwFLevelId);

    /// <summary>How many stones win a duel on the current board.</summary>
    public static int DuelTarget =>
        DuelTerms.FitTarget(GeneralConfig.Instance.Data.PvpDefaultWinTargetScore, isForOlderBoard: !FeaturesConfig.Instance.GetFeatureState("boardRebuild"));

    public bool IsPvPUnlocked => IsUnlocked("pvpEnable", PvPLevelId);

    public bool IsPwFUnlocked => IsUnlocked("playWithFriendsEnable", PwFLevelId);

    protected override Task OnInitialize() => Features.Initialize();

    private bool IsUnlocked(string feature, string level) =>
        Features.GetFeatureState(feature) && NextLevelProvider.NextLevel >= Features.GetFeatureNumber(level);
}
