using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Duels;
using Varnolo.Ui.Navigation;

namespace Varnolo.Match.Online;

/// <summary>The rule by which online modes open: their switch is on, and the player has come far enough. Screens also learn here what is played to.</summary>
internal sealed partial class OnlineModes() : BaseService(autoInitialize: false)
{
    private const string PvPLevelId = "pvpUnlocked", PwFLevelId = "playWithFriendsUnlock";

    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial INextLevelProvider NextLevelProvider { get; }

    /// <summary>The level with which duels open, as the screens are told that are built before them.</summary>
    public static int PvPLevel => FeaturesConfig.Instance.GetFeatureNumber(PvPLevelId);

    /// <summary>The same for matches with friends.</summary>
    public static int PwFLevel => FeaturesConfig.Instance.GetFeatureNumber(PwFLevelId);

    /// <summary>So many stones win a duel on the board that is in use.</summary>
    public static int DuelTarget =>
        DuelTerms.FitTarget(GeneralConfig.Instance.Data.PvpDefaultWinTargetScore, isForOlderBoard: !FeaturesConfig.Instance.GetFeatureState("boardRebuild"));

    public bool IsPvPUnlocked => IsOpen("pvpEnable", PvPLevelId);

    public bool IsPwFUnlocked => IsOpen("playWithFriendsEnable", PwFLevelId);

    protected override Task OnInitialize() => Features.Initialize();

    private bool IsOpen(string feature, string level) => Features.GetFeatureState(feature) && NextLevelProvider.NextLevel >= Features.GetFeatureNumber(level);
}
