using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;

namespace Varnolo.Match.Online;

/// <summary>The rule by which online modes open: their switch is on, and the player has come far enough.</summary>
internal sealed partial class OnlineModes() : BaseService(autoInitialize: false)
{
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial INextLevelProvider NextLevelProvider { get; }

    public bool IsPvPUnlocked => IsOpen("pvpEnable", "pvpUnlocked");

    public bool IsPwFUnlocked => IsOpen("playWithFriendsEnable", "playWithFriendsUnlock");

    protected override Task OnInitialize() => Features.Initialize();

    private bool IsOpen(string feature, string level) => Features.GetFeatureState(feature) && NextLevelProvider.NextLevel >= Features.GetFeatureNumber(level);
}
