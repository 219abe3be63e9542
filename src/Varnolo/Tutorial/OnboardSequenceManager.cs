using Varnolo.Avatars;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Ui.Toolkit;

namespace Varnolo.Tutorial;

/// <summary>Starts the next level immediately for new players, who haven't unlocked the map yet.</summary>
public sealed partial class OnboardSequenceManager : Manager<OnboardSequenceManager>, Saga.GameParametersProvider
{
    private const float AvatarDelaySeconds = 3;

    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial ISagaService SagaService { get; }
    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial IAvatarService AvatarService { get; }

    /// <summary>The parameters of the first levels. Null to play them like all others.</summary>
    public GameParameters? OnboardGameTag { get; init; }

    /// <summary>The last level that uses <see cref="OnboardGameTag"/>.</summary>
    public int OnboardGameTagLevelsUpTo { get; init; }

    public bool ShouldAutoLoadLevelsForOnboarding => PlayerState.NextLevel < Features.GetFeatureNumber("sagaMapUnlock");

    public void Init()
    {
        SagaService.MainSaga.Provider = this;
        if (ShouldAutoLoadLevelsForOnboarding) BeginChallengeOnLoad();
    }

    public GameParameters? GetGameParameters(int level) => level <= OnboardGameTagLevelsUpTo ? OnboardGameTag : null;

    /// <summary>Starts the next level, and activates the player's avatar a little later. Until then, a stand-in takes its place.</summary>
    private void BeginChallengeOnLoad()
    {
        GameEvent.OpenMapOrStartNextLevel();
        if (AvatarService.PlayerAvatarSet == null) return;
        AvatarService.SetPlayerActive(false);
        Callback.After(AvatarDelaySeconds).Then(() => AvatarService.SetPlayerActive(true));
    }
}
