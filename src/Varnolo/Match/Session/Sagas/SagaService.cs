using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;

namespace Varnolo.Match.Session.Sagas;

/// <summary>Shows the opponent of a level and lets the player accept the challenge.</summary>
internal interface IChallenges : IService
{
    void ShowChallenger(int level, CharacterProfile opponent);
}

/// <summary>The map on screen.</summary>
public interface ISagaDisplay
{
    void UpdateNodes();
}

/// <summary>Provides the sagas, each of which runs the levels of one map, and the map on screen.</summary>
public interface ISagaService : IService
{
    /// <summary>The saga of the main map.</summary>
    Saga MainSaga { get; }

    /// <summary>The current map, or null if none is on screen.</summary>
    ISagaDisplay? SagaDisplay { get; set; }

    IReadOnlyList<Saga> Sagas { get; }
    void AddSaga(Saga saga);

    /// <summary>Returns the saga whose level is being played, or null.</summary>
    Saga? GetActiveSaga();

    Saga? GetSaga(string progressId);
    void UpdateSagaDisplay();

    /// <summary>Called when the player has selected an unlocked level.</summary>
    void SagaNodeOpened(int level);

    CharacterProfile GetLevelCharacterProfile(int level);
}

internal sealed partial class SagaService() : BaseService(autoInitialize: false), ISagaService
{
    private readonly List<Saga> _sagas = [];

    [Injected] private partial SagaWorld World { get; }
    [Injected] private partial IGameStarter Games { get; }
    [Injected] private partial Lives Lives { get; }
    [Injected] private partial IStreakStake StreakFusion { get; }
    [Injected] private partial IChallenges Challenges { get; }

    public Saga MainSaga { get; private set; } = null!;
    public ISagaDisplay? SagaDisplay { get; set; }
    public IReadOnlyList<Saga> Sagas => _sagas;

    public void AddSaga(Saga saga)
    {
        if (_sagas.AddUnique(saga)) saga.NodeManager.InitializeNodes();
    }

    public Saga? GetActiveSaga() => _sagas.Find(static saga => saga.IsActive);

    public Saga? GetSaga(string progressId) => _sagas.Find(saga => saga.NodeManager.ProgressStorageId == progressId);

    public void UpdateSagaDisplay() => SagaDisplay?.UpdateNodes();

    public void SagaNodeOpened(int level) => Challenges.ShowChallenger(level, GetLevelCharacterProfile(level));

    public CharacterProfile GetLevelCharacterProfile(int level) => MainSaga.NodeManager.GetCharacterAtLevel(level);

    protected override async Task OnInitialize()
    {
        await World.Initialize();
        var nodeManager = new CharacterNodeManager(SaveGameManager.CHALLENGER_PROGRESS_ID, Bosses.All, World);
        MainSaga = new Saga(nodeManager, World, Games, Lives, StreakFusion);
        AddSaga(MainSaga);
    }
}
