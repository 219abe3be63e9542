using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players.SaveGame;
using Varnolo.Tracking;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Results.Chests;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Map;

/// <summary>The menu of the great map: where the player is between two matches.</summary>
public sealed class SagaMenu : View, IView<GameMenu>, GachaManager.OpenGachaBoxCompleteListener
{
    private const float SecondsToOpponent = .8f;

    /// <summary>The stars go first.</summary>
    private const float SecondsToGems = .75f;

    private readonly MapDisplay _map;
    private readonly SagaDisplay _display;
    private IFeaturesConfigProvider _featuresConfigProvider = null!;
    private ITrackingManager _trackingManager = null!;
    private UIService _uiService = null!;
    private ISagaService _sagaService = null!;
    private SaveGameManager _saveGameManager = null!;
    private GameEvent _gameEvent = null!;
    private NodeService _nodeService = null!;
    private IPreMatchService? _preMatchService;
    private GachaManager _gachaManager = null!;
    private IChestConfigProvider _chests = null!;
    private LevelOutcome? _toldOutcome;
    private int _openedBoss;

    public SagaMenu()
    {
        _map = new(new(() => _saveGameManager)
        {
            OpenLevel = level => _sagaService.SagaNodeOpened(level),
            OpenChest = OpenChest,
            NodeCompleted = state => _nodeService.AddCompletedNode(state),
        })
        {
            Portrait = PortraitArt.Portrait(Character.You, Palette.Sun),
        };
        _map.Home.Told = AnnounceOpponent;
        _display = new(_map);
        Content = _map.Build();
        Content.Add(_display);
        Content.Add(new RoundButton(IconArt.Settings, () => _uiService.ShowPopup(PopupMenu.SettingsPopup)).At(944, Grid.Top));
    }

    public GameMenu ViewType => GameMenu.Saga;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _featuresConfigProvider);
        dependencyResolver.Inject(out _trackingManager);
        dependencyResolver.Inject(out _uiService);
        dependencyResolver.Inject(out _sagaService);
        dependencyResolver.Inject(out _saveGameManager);
        dependencyResolver.Inject(out _gameEvent);
        dependencyResolver.Inject(out _nodeService);
        dependencyResolver.Inject(out _gachaManager);
        dependencyResolver.Inject(out _chests);
        _preMatchService = dependencyResolver.GetDependency<IPreMatchService>();
    }

    public override void Init()
    {
        OnTransitionOnCompleted += TellOfHome;
        base.Init();
        _sagaService.SagaDisplay = _display;
        _uiService.OnMenuAskedAgain += GoToNextLevel;
        _gachaManager.AddOpenGachaBoxCompleteListener(this);
    }

    protected override void OnDestroy()
    {
        if (_uiService == null) return;
        _uiService.OnMenuAskedAgain -= GoToNextLevel;
        if (_sagaService.SagaDisplay == _display) _sagaService.SagaDisplay = null;
    }

    protected override void EnableView()
    {
        base.EnableView();
        GoToSagaHome();
        _uiService.ShowMenuBars();
    }

    private void GoToSagaHome()
    {
        _trackingManager.LogHomeOpenCheckFirstTime();
        SagaManagerEventSystem.TellSagaMapLoaded();
        _display.UpdateNodes();
        if (_gameEvent.LastOutcome is not { IsWon: true } outcome || outcome == _toldOutcome)
        {
            _map.SmoothScrollToCurrentMapNode(delay: .1f);
            return;
        }
        _toldOutcome = outcome;
        if (outcome.IsNextLevelUnlocked && _saveGameManager.NextLevel >= _featuresConfigProvider.GetFeatureNumber("playerAvatarUnlock"))
            _sagaService.MainSaga.NodeManager.ExpandOnUnlock = outcome.Level + 1;
        _map.Home.IsWaiting = true;
        _map.Home.Play(outcome);
    }

    /// <summary>Now the map can be seen, and so can the bar to which its stars fly.</summary>
    private void TellOfHome()
    {
        if (Stage.Scenes.FindFirst<OrbBarView>() is { } starChest)
            (_map.Home.StarGoal, _map.Home.StarArrived) = (() => starChest.GetTransform().WorldPosition, starChest.StarArrived);
        if (_gameEvent.LastOutcome is { } outcome)
            Callback.After(SecondsToGems).Then(() => Stage.Scenes.FindFirst<PiggyBankButtonDisplay>()?.AbsorbJewels(_map.WorldOf(MapPlaces.IslandOf(outcome.Level))));
        _map.Home.IsWaiting = false;
    }

    private void GoToNextLevel(GameMenu menu)
    {
        if (menu == GameMenu.Saga && IsShowing) _map.SmoothScrollToCurrentMapNode();
    }

    /// <summary>The next opponent shows up by himself, unless the player has something else in mind.</summary>
    private void AnnounceOpponent(bool isTouched)
    {
        var nodes = _sagaService.MainSaga.NodeManager;
        var (level, lastTouch) = (nodes.ExpandOnUnlock, Stage.Input.Pointer.PressTime);
        nodes.ExpandOnUnlock = 0;
        if (isTouched || level == 0 || level != _saveGameManager.NextLevel || _saveGameManager.NextBossChest < level || _preMatchService?.CanShowPreMatchPopup(level) != true) return;
        Callback.After(SecondsToOpponent).Then(() =>
        {
            if (IsShowing && Stage.Input.Pointer.PressTime == lastTouch && _uiService.CurrentPopup == PopupMenu.None) _sagaService.SagaNodeOpened(level);
        });
    }

    public void OnOpenGachaBoxComplete()
    {
        if (_openedBoss == 0) return;
        var boss = _openedBoss;
        _openedBoss = 0;
        _display.UpdateNodes();
        _map.Home.PlayFromChest(boss);
    }

    /// <summary>The chest is chosen before anything counts as taken, and what is in it is saved before it shows.</summary>
    private void OpenChest(int bossLevel)
    {
        var progress = _saveGameManager.MainSagaProgression;
        if (_openedBoss != 0 || bossLevel != progress.NextBossChest || ChooseChest(bossLevel) is not { } chest) return;
        _openedBoss = bossLevel;
        progress.NextBossChest += Road.Levels;
        _gachaManager.OpenBox(chest);
        _saveGameManager.SaveGame();
    }

    private Chest? ChooseChest(int bossLevel)
    {
        if (_gachaManager.GetChest("boss", bossLevel) is var chest && chest != Chest.None) return chest;
        Log.Error($"[SagaMenu] The table has no boss chest for level {bossLevel}; the nearest one is taken");
        return _chests.GetChestsOfType("boss").MinBy(other => Math.Min(Math.Abs(other.MinLevel - bossLevel), Math.Abs(other.MaxLevel - bossLevel)));
    }
}
