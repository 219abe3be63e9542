/*
 * Holds the current board's services, which each board hands over through the Register methods,
 * and relays their calls and events to code that outlives the board. Listeners and subscribers
 * attach here once and are moved along when a later board registers. Until a core service and an
 * AI service are registered, matches can't start, and the relayed properties return null or false.
 * The StartMatch overloads that take a level or game parameters build MatchParameters first, then
 * all go through the one that starts the services.
 */
using Stagix;
using Varnolo.Avatars;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Ai;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Games;
using Varnolo.Online;
using Varnolo.Ui.Navigation;

namespace Varnolo.Match.Session;

/// <summary>Gives code outside the board's scene access to the services of that scene, and starts matches there.</summary>
internal sealed partial class BoardGameService : BaseService, IBoardGameService
{
    /// <summary>
    /// Holds each listener once, in order of registration. It outlives the board, so that
    /// RegisterCoreService can hand the listeners to the next one.
    /// </summary>
    private readonly List<IMoveListener> _moveListeners = [];
    /// <summary>
    /// Assigned in the constructor, because a field initializer can't pass this instance.
    /// </summary>
    private readonly BoardPause _pause;

    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial ISignalService SignalService { get; }
    [Injected] private partial IAvatarService? AvatarService { get; }
    [Injected] private partial GameParameterOperations GameParameters { get; }
    [Injected] private partial MatchParameterOperations MatchParameters { get; }
    [Injected] private partial BoardLessons Lessons { get; }

    /// <summary>
    /// Stays null while the avatar service is missing or the feature is off, so each new board
    /// tries again to create it.
    /// </summary>
    private AvatarReaction? _avatarReaction;

    // The parts of the current board. All are null until the first board registers them.
    private IAIService? _aiService;
    private IInputController? _inputController;
    private IBoardViewService? _boardViewService;
    public IVarnoloCoreService? VarnoloCoreService { get; private set; }
    public IStoneLandingService? StoneLandingService { get; private set; }
    public IPvPMatchService? PvPMatchService { get; private set; }

    public BoardGameService() : base(autoInitialize: true) => _pause = new(this);

    /// <summary>Raised before a bot uses a boost, with the boost and the bot's player ID.</summary>
    public event Action<string?, string?>? OnBoostAboutToBeUsed;
    /// <summary>
    /// Relayed from the current input controller, so subscribers needn't follow a change of board.
    /// </summary>
    public event Action<string?>? SelectedBoostChanged;

    public string? SelectedBoost => _inputController?.SelectedBoost;
    public StoneSpeedConfig StoneSpeedConfig => MatchShowing.GetStoneSpeed(VarnoloCoreService);
    public bool IsMatchRunning => VarnoloCoreService?.IsMatchRunning == true;

    public bool IsPaused { get => _pause.IsPanelOpen; set => _pause.IsPanelOpen = value; }
    public bool IsPlayerAway => _pause.IsPlayerAway;

    /// <inheritdoc cref="IBoardViewService.ActiveMatch"/>
    public bool IsMatchOnScreen => _boardViewService?.ActiveMatch == true;

    private bool UsesNewerBoard => Features.GetFeatureState("boardRebuild");

    public void RegisterCoreService(IVarnoloCoreService coreService)
    {
        // Registering the same board again must change nothing, or its listeners would be removed
        // and added again.
        if (coreService == VarnoloCoreService) return;
        foreach (var listener in _moveListeners)
        {
            VarnoloCoreService?.UnregisterMoveListener(listener);
            coreService.RegisterMoveListener(listener);
        }
        VarnoloCoreService = coreService;
        // Has to come after the loop. The reaction registers itself with this board, so if it were
        // already in the list, the loop would register it a second time.
        if (_avatarReaction == null) InitializeAvatarReactions(coreService);
    }

    public void RegisterStoneLandingService(IStoneLandingService stoneLandingService) => StoneLandingService = stoneLandingService;

    public void RegisterPvPMatchService(IPvPMatchService? pvpMatchService) => PvPMatchService = pvpMatchService;

    public void RegisterAIService(IAIService aiService)
    {
        // Detaching first keeps an earlier board's bot from being announced, and leaves a single
        // subscription if the same service is registered twice.
        _aiService?.OnBoostAboutToBeUsed -= AnnounceBoost;
        _aiService = aiService;
        aiService.OnBoostAboutToBeUsed += AnnounceBoost;
    }

    public void RegisterInputController(IInputController inputController)
    {
        _inputController?.SelectedBoostChanged -= RaiseSelectedBoostChanged;
        _inputController = inputController;
        inputController.SelectedBoostChanged += RaiseSelectedBoostChanged;
    }

    public void RegisterViewService(IBoardViewService boardView)
    {
        _boardViewService?.OnSlotsReady -= RegisterTutorialSlotsIfNeeded;
        _boardViewService = boardView;
        boardView.OnSlotsReady += RegisterTutorialSlotsIfNeeded;
    }

    /// <summary>
    /// Works with or without a board. A listener added before the first board is only stored, and
    /// RegisterCoreService passes it on later; one added during a match also reaches the current
    /// board at once.
    /// </summary>
    public void RegisterMoveListener(IMoveListener listener)
    {
        if (_moveListeners.Contains(listener)) return;
        _moveListeners.Add(listener);
        VarnoloCoreService?.RegisterMoveListener(listener);
    }

    public void UnregisterMoveListener(IMoveListener listener)
    {
        // Only listeners that were added here are removed from the board.
        if (_moveListeners.Remove(listener)) VarnoloCoreService?.UnregisterMoveListener(listener);
    }

    public void ShowBoard() => _boardViewService?.ShowBoard();

    public void HideBoard() => _boardViewService?.HideBoard();

    /// <summary>
    /// Returns false, after logging, if the board isn't registered or a service throws while
    /// starting.
    /// </summary>
    public bool StartMatch(MatchParameters matchParameters)
    {
        if (VarnoloCoreService == null || _aiService == null)
        {
            Log.Error("[BoardGameService] There is no board yet. Match cannot be started.");
            return false;
        }
        try
        {
            VarnoloCoreService.StartMatch(matchParameters);
            _aiService.StartMatch();
            // Optional, unlike the two services checked above: without it the match simply starts
            // without this step.
            PvPMatchService?.StartMatch();
            return true;
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "[BoardGameService] Match cannot be started.");
            return false;
        }
    }

    public bool StartMatch(GameParameters gameParameters)
    {
        if (GameParameters.TryConvertToMatchParameters(gameParameters, out var match)) return StartMatch(match!);
        Log.Error("[BoardGameService] Failed to convert GameParameters to MatchParameters. Match cannot be started.");
        return false;
    }

    public bool StartMatch(int level, string playerId, string opponentId)
    {
        // A pending lesson takes precedence. The level's ordinary match is only created if there
        // is none, or if the lesson's match can't be created.
        var isCreated = Lessons.TryCreateMatch(level, playerId, opponentId, out var match)
            || MatchParameters.TryCreateFromConfigs(level, playerId, opponentId, out match);
        if (isCreated) return StartMatch(match!);
        Log.Error("[BoardGameService] Failed to create MatchParameters. Match cannot be started.");
        return false;
    }

    protected override async Task OnInitialize()
    {
        // Features must be ready before UsesNewerBoard is read below, and the UI service before
        // the pause follows it.
        await Task.WhenAll(Features.Initialize(), UIService.Initialize(), SignalService.Initialize());
        await Task.WhenAll(GameParameters.Initialize(), MatchParameters.Initialize());
        _pause.Follow(UIService);
        if (UsesNewerBoard) SignalService.Subscribe<KeepPlayingSignal>(OnKeepPlayingSignal);
    }

    /// <summary>Makes the opponent's avatar react to matches on this board and on later ones.</summary>
    private void InitializeAvatarReactions(IVarnoloCoreService coreService)
    {
        if (AvatarService == null)
        {
            Log.Error("[BoardGameService] Cannot initialize avatar reactions - AvatarService is null");
            return;
        }
        if (!UsesNewerBoard)
        {
            Log.Info("[BoardGameService] boardRebuild feature disabled, skipping avatar reactions");
            return;
        }
        // It registers itself with this board. Later boards get it from the list of listeners.
        _avatarReaction = new AvatarReaction(coreService, AvatarService);
        _moveListeners.Add(_avatarReaction);
        Log.Info("[BoardGameService] Avatar reactions initialized for board rebuild");
    }

    private void AnnounceBoost(string? boost, string? playerId) => OnBoostAboutToBeUsed?.Invoke(boost, playerId);

    private void RaiseSelectedBoostChanged(string? boost) => SelectedBoostChanged?.Invoke(boost);

    private void OnKeepPlayingSignal(KeepPlayingSignal signal)
    {
        Log.Info($"[BoardGameService] OnKeepPlayingSignal received, showing the board again. Keep playing: {signal.KeepPlaying}");
        // The board is shown whichever value the signal carries; the value is only logged.
        ShowBoard();
    }

    /// <summary>
    /// The view can't be null here, because RegisterViewService stores it before subscribing this
    /// handler.
    /// </summary>
    private void RegisterTutorialSlotsIfNeeded() => Lessons.RegisterSlots(_boardViewService!);
}
