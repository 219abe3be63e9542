using Varnolo.Core.Services;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players.SaveGame;
using Varnolo.Save;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Navigation;

namespace Varnolo.App;

/// <summary>Provides the parts of the main scene that other code needs, and starts its screens once the player's state has been loaded.</summary>
internal sealed partial class UiReferenceStoreService() : BaseService(autoInitialize: true), IUiReferenceStoreService
{
    [Injected] private partial GameStateServiceInitializer GameStateInitializer { get; }
    [Injected] private partial SaveGameManager SaveGameManager { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial ISagaService SagaService { get; }
    [Injected] private partial GameEvent GameEvent { get; }

    public IUiReferenceStore UiReferenceStore
    {
        get => field ?? throw new InvalidOperationException("[UiReferenceStoreService] The main scene has no reference store");
        private set;
    }

    public void SetUiReferenceStore(IUiReferenceStore store) => UiReferenceStore = store;

    protected override async Task OnInitialize()
    {
        Log.Info("[UiReferenceStoreService] on init");
        await GameStateInitializer.Initialize();
        Log.Info("[UiReferenceStoreService] _gameStateServiceInitializer loaded");
        UIManager.Instance?.Init();
        await SaveGameManager.Initialize();
        Log.Info("[UiReferenceStoreService] _saveGameManager loaded");
        await Task.WhenAll(SagaService.Initialize(), GameEvent.Initialize(), UIService.Initialize());
        Log.Info("[UiReferenceStoreService] _gameEvent loaded");
        // The scene has only just woken up, so let it run for a frame.
        await Task.Yield();
        await UiReferenceStore.UIController.Initialize();
        Log.Info("[UiReferenceStoreService] complete");
    }
}
