using System.Collections;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Settings;
using Varnolo.Sound;

namespace Varnolo.Match.Session;

/// <summary>Lets the match be heard and felt: every move that is shown, and every stone that lands.</summary>
public sealed partial class BoardGameSFX : StageletServiceReceiver, IMoveListener
{
    private const int ManyStones = 3;

    // From G to the C above the next; then the stones begin below again.
    private const int StepsOfStones = 8, G = 3;

    private const float UnknownLength = .5f;

    private static readonly Dictionary<string, Noise> MoveNoises = new()
    {
        [MoveType.Sow] = new(BoardSounds.SowPlay, .05f),
        [MoveType.Capture] = new(MatchSounds.Capture),
        [MoveType.ExtraMove] = new(MatchSounds.ExtraMove),
        [MoveType.StartMatch] = new(MatchSounds.StartMatch),
        [MoveType.StartRound] = new(MatchSounds.StartRound),
        [MoveType.StartTurn] = new(MatchSounds.StartTurn),
        [MoveType.EndTurn] = new(MatchSounds.EndTurn),
        [MoveType.EndRound] = new(MatchSounds.EndRound),
        [MoveType.EndMatch] = new(MatchSounds.EndMatch),
        [MoveType.EmptyBoardSide] = new(BoardSounds.EmptyBoardSide),
        [MoveType.ScoreDraw] = new(MatchSounds.Draw),
        [MoveType.Hazard] = new(BoardSounds.Hazard),
        [MoveType.TurnTimedOut] = new(MatchSounds.Timeout),
        [BoostType.Incinerate] = new(BoardSounds.Incinerate),
        [BoostType.Swap] = new(BoardSounds.Swap),
        [BoostType.BackOne] = new(BoardSounds.BackOne),
        [BoostType.TakeOne] = new(BoardSounds.TakeOne),
    };

    private static readonly Dictionary<string, Action<IHaptics>> MoveVibrations = new()
    {
        [MoveType.ScoreVictory] = static haptics => haptics.Pop(),
        [MoveType.Hazard] = static haptics => haptics.Nope(),
        [MoveType.TurnTimedOut] = static haptics => haptics.Nope(),
        [BoostType.Incinerate] = static haptics => haptics.Pop(),
        [BoostType.Swap] = static haptics => haptics.Peek(),
        [BoostType.BackOne] = static haptics => haptics.Pop(),
        [BoostType.TakeOne] = static haptics => haptics.Pop(),
    };

    private static readonly Noise WonNoise = new(MatchSounds.Victory), LostNoise = new(MatchSounds.Defeat);

    private readonly Noise _manyStonesLandingNoise = new(BoardSounds.ManyStonesLanding, .006f), _storeLandingNoise = new(BoardSounds.StoreLanding, .006f);
    private readonly Noise _stoneLaunchNoise = new(BoardSounds.StoneLaunch, .1f);
    private readonly Noise _captureEndNoise = new(BoardSounds.CaptureEnd);

    [Injected] private partial IBoardGameService BoardGameService { get; }

    private IHaptics _haptics = new NoHaptics();
    private bool _isInitialized, _enableVibrations = true;
    private int _landed;

    public Noise? StoneLandingNoise { get; set; } = new(BoardSounds.StoneLanding, .006f);
    public Noise? CaptureNoise { get; set; } = new(BoardSounds.CaptureStart);
    public Noise? ExtraTurnNoise { get; set; } = new(MatchSounds.ExtraTurn);

    /// <summary>What is felt; null for the machine's own, which obeys the settings.</summary>
    public IHaptics? Haptics { get; init; }

    public string MoveListenerType => MoveType.All;

    public bool IsBusy => false;

    public void Init()
    {
        if (_isInitialized)
        {
            Log.Warning("[BoardGameSFX] Already initialized");
            return;
        }
        _isInitialized = true;
        _haptics = Haptics ?? SettingsManager.Instance?.GameSettings.Haptics ?? _haptics;
        if (BoardGameService.VarnoloCoreService is { } core)
        {
            core.RegisterMoveListener(this);
            Own(new Subscription(() => core.UnregisterMoveListener(this)));
        }
        if (BoardGameService.StoneLandingService is { } landings)
            Own(
                landings.ListenToNormalLandings(OnStoneLanding),
                landings.ListenToCaptureLandings(OnCaptureLanding),
                landings.ListenToExtraMoveLandings(OnExtraMoveLanding));
        else Log.Error("[BoardGameSFX] Stone landing service is null");
        Log.Info("[BoardGameSFX] Initialized successfully");
    }

    /// <param name="name">Of a move, or of a boost. Many make no noise of their own.</param>
    public static void PlayMove(string name)
    {
        if (MoveNoises.TryGetValue(name, out var noise)) Play(noise);
    }

    public static void PlayEnd(bool isWon) => Play(isWon ? WonNoise : LostNoise);

    public void SetVibrationEnabled(bool enabled) => _enableVibrations = enabled;

    public void OnMove(ProcessedMove processedMove)
    {
        var data = processedMove.MovePlayed.MoveData;
        var name = (data as BoostMoveData)?.BoostType ?? processedMove.MoveType;
        if (BoardGameService.VarnoloCoreService?.LastGameMatchData?.MatchParameters is { } parameters
                && data.TellsRoundWinner(parameters, out var hasPlayerWon))
            PlayEnd(hasPlayerWon);
        PlayMove(name);
        if (_enableVibrations && MoveVibrations.TryGetValue(name, out var vibrate)) vibrate(_haptics);
        if (data is SowMoveData || name == MoveType.StartRound) _landed = 0;
        if (data is SowMoveData sow) StartRoutine(PlayStoneLaunches(sow.StoneCount));
    }

    private void OnStoneLanding(int slotIndex)
    {
        Play(ChooseLanding(slotIndex));
        Pop();
    }

    private Noise? ChooseLanding(int slotIndex)
    {
        var pitch = Notes.Climb(_landed++ % StepsOfStones, from: G);
        var slot = FindSlot(slotIndex);
        if (slot?.IsStore == true) return _storeLandingNoise;
        var noise = slot?.StoneCount >= ManyStones ? _manyStonesLandingNoise : StoneLandingNoise;
        noise?.Pitch = pitch;
        return noise;
    }

    private void OnCaptureLanding()
    {
        StartRoutine(PlayCapture());
        Pop();
    }

    private void OnExtraMoveLanding()
    {
        Play(ExtraTurnNoise);
        Pop();
    }

    private SlotData? FindSlot(int slotIndex) =>
        BoardGameService.VarnoloCoreService?.LastGameMatchData.TryGetLastBoardState(out var board) == true ? board.Slots.ElementAtOrDefault(slotIndex) : null;

    private void Pop()
    {
        if (_enableVibrations) _haptics.Pop();
    }

    private static void Play(Noise? noise)
    {
        if (noise == null) Log.Warning("[BoardGameSFX] Attempted to play null noise");
        else noise.Play();
    }

    private IEnumerator PlayCapture()
    {
        Play(CaptureNoise);
        if (CaptureNoise == null) yield break;
        yield return Wait.Seconds(CaptureNoise.AudioClip?.Sound.Seconds ?? UnknownLength);
        Play(_captureEndNoise);
    }

    private IEnumerator PlayStoneLaunches(int count)
    {
        var delay = BoardGameService.StoneSpeedConfig.GetEffectiveStoneLaunchDelay();
        for (; count > 0; count--)
        {
            Play(_stoneLaunchNoise);
            yield return Wait.Seconds(delay);
        }
    }
}
