using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players.SaveGame;

namespace Varnolo.Tutorial;

/// <summary>Opens the game for a new player: until he has a map, straight into his next level.</summary>
public sealed class OnboardSequenceManager : Manager<OnboardSequenceManager>, Saga.GameParametersProvider
{
    private IFeaturesConfigProvider _featuresConfigProvider = null!;
    private SaveGameManager _saveGameManager = null!;
    private ISagaService _sagaService = null!;
    private GameEvent _gameEvent = null!;

    /// <summary>Up to this level all games are played by <see cref="OnboardGameTag"/>.</summary>
    public int OnboardGameTagLevelsUpTo { get; init; }
    public GameParameters? OnboardGameTag { get; init; }

    public bool ShouldAutoLoadLevelsForOnboarding => _saveGameManager.NextLevel < _featuresConfigProvider.GetFeatureNumber("sagaMapUnlock");

    public void Init()
    {
        _sagaService.MainSaga.Provider = this;
        if (ShouldAutoLoadLevelsForOnboarding) _gameEvent.SagaNextGame();
    }

    public GameParameters? GetGameParameters(int level) => level <= OnboardGameTagLevelsUpTo ? OnboardGameTag : null;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _featuresConfigProvider);
        dependencyResolver.Inject(out _saveGameManager);
        dependencyResolver.Inject(out _sagaService);
        dependencyResolver.Inject(out _gameEvent);
    }
}
