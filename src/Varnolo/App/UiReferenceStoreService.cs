using Varnolo.Core.Services;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players.SaveGame;
using Varnolo.Save;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Navigation;

namespace Varnolo.App;

/// <summary>Starts the screens, one thing after the other, as soon as the player's state is known.</summary>
public sealed class UiReferenceStoreService() : BaseService(autoInitialize: true), IUiReferenceStoreService
{
    private GameStateServiceInitializer _gameStateServiceInitializer = null!;
    private SaveGameManager _saveGameManager = null!;
    private UIService _uiService = null!;
    private ISagaService _sagaService = null!;
    private GameEvent _gameEvent = null!;

    public IUiReferenceStore UiReferenceStore
    {
        get => field ?? throw new InvalidOperationException("[UiReferenceStoreService] The main scene has no reference store");
        private set;
    }

    public void SetUiReferenceStore(IUiReferenceStore store) => UiReferenceStore = store;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _gameStateServiceInitializer);
        dependencyResolver.Inject(out _saveGameManager);
        dependencyResolver.Inject(out _uiService);
        dependencyResolver.Inject(out _sagaService);
        dependencyResolver.Inject(out _gameEvent);
    }

    protected override async Task OnInitialize()
    {
        Log.Info("[UiReferenceStoreService] on init");
        await _gameStateServiceInitializer.Initialize();
        Log.Info("[UiReferenceStoreService] _gameStateServiceInitializer loaded");
        UIManager.Instance?.Init();
        await _saveGameManager.Initialize();
        Log.Info("[UiReferenceStoreService] _saveGameManager loaded");
        await Task.WhenAll(_sagaService.Initialize(), _gameEvent.Initialize(), _uiService.Initialize());
        Log.Info("[UiReferenceStoreService] _gameEvent loaded");
        UiReferenceStore.UIController.Initialize();
        Log.Info("[UiReferenceStoreService] complete");
    }
}
