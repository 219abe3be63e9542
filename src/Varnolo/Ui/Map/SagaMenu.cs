using System.Collections;
using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Sound;
using Varnolo.Tracking;
using Varnolo.Ui.Match;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Results.Chests;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Map;

/// <summary>The menu with the main map, which is shown between matches.</summary>
internal sealed partial class SagaMenu : View, IView<GameMenu>, GachaManager.OpenGachaBoxCompleteListener
{
    private const float HopSeconds = .55f, HopHeight = 1.8f, SecondsBeforeAnimation = .1f;

    /// <summary>The delay before the gems fly, so that the stars fly first.</summary>
    private const float SecondsBeforeGems = .75f;

    private readonly MapDisplay _map;
    private readonly SagaDisplay _sagaDisplay;
    private readonly LevelsComingSoonPopupDisplay _levelsComingSoon = new();

    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial ISagaService SagaService { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial IdleMap IdleMap { get; }
    [Injected] private partial NextLevelOpener NextLevelOpener { get; }
    [Injected] private partial NodeService NodeService { get; }
    [Injected] private partial GachaManager GachaManager { get; }
    [Injected] private partial IChestConfigProvider Chests { get; }
    [Injected] private partial ChestUnpacker Unpacker { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }

    private readonly Noise _refusalSound = new(UiSounds.Refuse, Noise.SlightVariation);
    private GachaBoxOpenDisplay? _chestDisplay;

    /// <summary>The last won level that the map has animated.</summary>
    private LevelOutcome? _shownOutcome;

    /// <summary>The level of the boss whose chest is being opened, or null.</summary>
    private int? _openedBossLevel;

    public SagaMenu()
    {
        var references = new NodeReferences(() => PlayerState)
        {
            OpenLevel = level => SagaService.SagaNodeOpened(level),
            OpenChest = OpenChest,
            OpenStarChest = OpenStarChest,
            OpenPortal = _levelsComingSoon.Display,
            Explain = Explain,
            StateChanged = state => NodeService.AddCompletedNode(state),
        };
        _map = new MapDisplay(references) { Portrait = StaticAvatars.Portrait(Cast.You.Outfit, Palette.Sun) };
        _map.WonAnimation.StarReceivers = static () => UIManager.Instance?.StarReceivers ?? [];
        _map.WonAnimation.Finished = isTouched => NextLevelOpener.Schedule(isTouched);
        _sagaDisplay = new(_map);
        Content = _map.Build();
        Content.Add(_sagaDisplay);
        var settings = new RoundButton(IconArt.Settings).At(944, Grid.Top);
        settings.Add(new TopRightButton());
        settings.Add(new WindowCorner(isRight: true));
        Content.Add(settings);
        Content.Add(_levelsComingSoon.Build());
    }

    public GameMenu ViewType => GameMenu.Saga;

    public override void Init()
    {
        OnTransitionOnCompleted += OnMapVisible;
        base.Init();
        SagaService.SagaDisplay = _sagaDisplay;
        UIService.OnCurrentMenuRequested += ScrollToNextLevel;
        UIService.OnPopupClosed += UpdateFace;
        GachaManager.AddOpenGachaBoxCompleteListener(this);
    }

    protected override void OnDestroy()
    {
        if (UIService == null) return;
        UIService.OnCurrentMenuRequested -= ScrollToNextLevel;
        UIService.OnPopupClosed -= UpdateFace;
        GachaManager.RemoveOpenGachaBoxCompleteListener(this);
        if (SagaService.SagaDisplay == _sagaDisplay) SagaService.SagaDisplay = null;
    }

    protected override void EnableView()
    {
        base.EnableView();
        IdleMap.Begin();
        GoToSagaHome();
        UIService.ShowMenuBars();
    }

    private void Explain(CombinedText reason)
    {
        _refusalSound.Play();
        Notice.Show(Content!, reason, GemArt.Lock);
    }

    /// <summary>Opens the full star chest in the bar at the top, which belongs to another scene.</summary>
    private static void OpenStarChest(Stagenode source) => Stage.Current.Scenes.FindFirst<OrbBarView>()?.Open(source);

    private void GoToSagaHome()
    {
        TrackingManager.LogHomeOpenCheckFirstTime();
        _map.Portrait = Portrait;
        ShowStarChest();
        SagaManagerEventSystem.RaiseSagaMapLoaded();
        _map.Refresh();
        if (GameEvent.LastOutcome is { IsWon: true } outcome && outcome != _shownOutcome) ShowWin(outcome);
        else _map.SmoothScrollToCurrentMapNode(delay: .1f);
    }

    /// <summary>Animates a won level. The animation stays on its first frame until the map is visible.</summary>
    private void ShowWin(LevelOutcome outcome)
    {
        _shownOutcome = outcome;
        NextLevelOpener.Prepare(outcome);
        _map.WonAnimation.IsWaiting = true;
        _map.WonAnimation.Play(outcome);
        StartRoutine(StartWonAnimation());
    }

    /// <summary>Shows the star chest while it is full.</summary>
    private void ShowStarChest()
    {
        var isFull = GachaManager.IsStarChestFull;
        var isShown = _map.Marker.StarChest != null;
        if (isFull == isShown) return;
        _map.Marker.StarChest = isFull ? ChestGraphicsCollection.GetChestGraphics(GachaManager.GetStarChest().GraphicsObject).Icon : null;
    }

    /// <summary>Starts the animation of the won level shortly after the map appears, while the map's transition is still running.</summary>
    private IEnumerator StartWonAnimation()
    {
        yield return Wait.Until(() => !IsBeingPainted);
        yield return Wait.RealSeconds(SecondsBeforeAnimation);
        _map.WonAnimation.IsWaiting = false;
    }

    /// <summary>Schedules the popups and the flight of the gems. Called when the map is fully visible.</summary>
    private void OnMapVisible()
    {
        IdleMap.DelayPopup();
        if (GameEvent.LastOutcome is { } outcome) Callback.After(SecondsBeforeGems).Then(() => FlyGems(outcome.Level));
        // If the transition was so short that StartWonAnimation is still waiting, don't wait any longer.
        _map.WonAnimation.IsWaiting = false;
    }

    /// <summary>Lets the gems that recent levels have added to the piggy bank fly there from the level.</summary>
    private void FlyGems(int level) => Stage.Scenes.FindFirst<PiggyBankButtonDisplay>()?.AbsorbJewels(_map.WorldOf(MapPositions.IslandOf(level)));

    private Sprite Portrait => StaticAvatars.Portrait(CharacterManager.Player.Outfit, Palette.Sun, scene: CharacterManager.Player.GetAvatarView().Scene);

    /// <summary>Updates the face if the player has changed their avatar. The new face hops.</summary>
    private void UpdateFace()
    {
        if (!IsShowing || Portrait == _map.Portrait) return;
        _map.Portrait = Portrait;
        StartRoutine(Hop());

        IEnumerator Hop()
        {
            for (var time = 0f; time < HopSeconds; time += Stage.Clock.UnscaledDelta)
            {
                _map.Face.DrawOffset = new(0, HopHeight * MathF.Sin(time / HopSeconds * MathF.PI));
                yield return null;
            }
            _map.Face.DrawOffset = default;
        }
    }

    private void ScrollToNextLevel(GameMenu menu)
    {
        if (menu == GameMenu.Saga && IsShowing) _map.SmoothScrollToCurrentMapNode();
    }

    protected override void UpdateView()
    {
        var isBehindPopup = UIService.CurrentPopup != PopupMenu.None;
        _map.Marker.IsCovered = isBehindPopup;
        ShowStarChest();
        IdleMap.Update(isBusy: _map.WonAnimation.IsPlaying || isBehindPopup || IsBehindChest);
    }

    /// <summary>Whether a chest is being opened in front of the map. The player wouldn't notice any news behind it.</summary>
    private bool IsBehindChest => (_chestDisplay ??= UIManager.Instance?.GachaBoxOpenDisplay)?.IsShowingGachaBoxOpening == true;

    public void OnOpenGachaBoxComplete()
    {
        if (_openedBossLevel is not { } bossLevel) return;
        _openedBossLevel = null;
        _map.Refresh();
        _map.WonAnimation.PlayFromChest(bossLevel);
    }

    /// <summary>Opens the chest of a boss. Its contents are saved before they are shown.</summary>
    private void OpenChest(int bossLevel)
    {
        var isOpening = _openedBossLevel != null;
        if (isOpening || bossLevel != PlayerState.NextBossChest) return;
        if (ChooseChest(bossLevel) is not { } chest) return;
        _openedBossLevel = bossLevel;
        PlayerState.NextBossChest += Road.Levels;
        try
        {
            var boss = SagaService.GetLevelCharacterProfile(bossLevel) as MainCharacterProfile;
            GachaManager.OpenChest(boss != null ? Unpacker.WithBossCosmetic(boss.Name, chest) : chest);
        }
        catch
        {
            // The player hasn't received anything, so let them try again.
            _openedBossLevel = null;
            PlayerState.NextBossChest = bossLevel;
            throw;
        }
        SagaService.MainSaga.NodeManager.OpenBossChest(bossLevel);
        PlayerState.SaveNow();
    }

    /// <summary>Returns the chest for a boss's level, or the one for the nearest levels if there is none. Null if the tables have no boss chests at all.</summary>
    private Chest? ChooseChest(int bossLevel)
    {
        var chest = GachaManager.GetChest("boss", bossLevel);
        if (chest != Chest.None) return chest;
        Log.Error($"[SagaMenu] No boss chest for level {bossLevel}; using the nearest one");
        return Chests.GetChestsOfType("boss").MinBy(candidate => Math.Min(Math.Abs(candidate.MinLevel - bossLevel), Math.Abs(candidate.MaxLevel - bossLevel)));
    }
}
