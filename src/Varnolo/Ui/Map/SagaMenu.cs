using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players.SaveGame;
using Varnolo.Tracking;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Toolkit;

namespace Varnolo.Ui.Map;

/// <summary>The menu of the great map: where the player is between two matches.</summary>
public sealed class SagaMenu : View, IView<GameMenu>
{
    private const float SecondsToOpponent = .8f;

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
    private IBossChests? _bossChests;
    private LevelOutcome? _toldOutcome;
    private bool _isChestOpen;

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
        _preMatchService = dependencyResolver.GetDependency<IPreMatchService>();
        _bossChests = dependencyResolver.GetDependency<IBossChests>();
    }

    public override void Init()
    {
        OnTransitionOnCompleted += () => _map.Home.IsWaiting = false;
        base.Init();
        _sagaService.SagaDisplay = _display;
        _uiService.OnMenuAskedAgain += GoToNextLevel;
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
        SetHUD();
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

    private void SetHUD()
    {
        _uiService.SetBottomBar(BottomBarState.Navigation);
        _uiService.SetTopPanel(TopBarState.WalletBar);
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

    /// <summary>Only a chest that has really been opened lets the player go on.</summary>
    private void OpenChest(int bossLevel)
    {
        var progress = _saveGameManager.MainSagaProgression;
        if (_isChestOpen || bossLevel != progress.NextBossChest) return;
        var (isTaken, isClosed) = (false, false);
        _isChestOpen = true;
        if (_bossChests == null)
        {
            Log.Error("[SagaMenu] Nobody opens the chests of bosses; this one stays empty");
            isClosed = true;
        }
        else if (!_bossChests.TryOpen(bossLevel, Close))
        {
            _isChestOpen = false;
            return;
        }
        isTaken = true;
        progress.NextBossChest += Road.Levels;
        _saveGameManager.SaveGame();
        GoOn();

        void Close()
        {
            isClosed = true;
            GoOn();
        }

        // An empty chest is closed before it counts as taken.
        void GoOn()
        {
            if (!isTaken || !isClosed) return;
            _isChestOpen = false;
            _display.UpdateNodes();
            _map.Home.PlayFromChest(bossLevel);
        }
    }
}
