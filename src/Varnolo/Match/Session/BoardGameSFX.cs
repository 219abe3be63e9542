using System.Collections;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Settings;
using Varnolo.Sound;

namespace Varnolo.Match.Session;

/// <summary>Plays the sounds and vibrations of a match, for every move that is shown and every stone that lands.</summary>
public sealed partial class BoardGameSFX : StageletServiceReceiver, IMoveListener
{
    /// <summary>The minimum delay between the landing of a stone and its capture sound, in seconds. If it's shorter, only the capture is heard.</summary>
    private const float MinCaptureDelay = .05f;

    // The sounds of the player's moves and of the opponent's. Only the player's own turn has a sound when it starts.
    private static readonly Dictionary<string, (Noise? Own, Noise? Opponents)> MoveNoises = new()
    {
        [MoveType.StartTurn] = (new(MatchSounds.StartTurn), null),
        [MoveType.Capture] = (new(MatchSounds.Capture), Noise.Afar(MatchSounds.OpponentCapture)),
        [MoveType.ExtraMove] = (new(MatchSounds.ExtraMove), Noise.Afar(MatchSounds.OpponentExtraMove)),
        [MoveType.Sow] = OfEitherPlayer(BoardSounds.SowPlay),
        [MoveType.TurnTimedOut] = OfEitherPlayer(MatchSounds.Timeout),
        [BoostType.Incinerate] = OfEitherPlayer(BoardSounds.Incinerate),
        [BoostType.Swap] = OfEitherPlayer(BoardSounds.Swap),
        [BoostType.BackOne] = OfEitherPlayer(BoardSounds.BackOne),
        [BoostType.TakeOne] = OfEitherPlayer(BoardSounds.TakeOne),
        [MoveType.StartMatch] = OfGame(MatchSounds.StartMatch),
        [MoveType.StartRound] = OfGame(MatchSounds.StartRound),
        [MoveType.EndRound] = OfGame(MatchSounds.EndRound),
        [MoveType.EndMatch] = OfGame(MatchSounds.EndMatch),
        [MoveType.EmptyBoardSide] = OfGame(BoardSounds.EmptyBoardSide),
        [MoveType.ScoreDraw] = OfGame(MatchSounds.Draw),
        [MoveType.Hazard] = OfGame(BoardSounds.Hazard),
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

    private readonly StoneSounds _ownStones = StoneSounds.OfPlayer(), _opponentsStones = StoneSounds.OfOpponent();
    private readonly Noise _captureEndNoise = new(BoardSounds.CaptureEnd);

    [Injected] private partial IBoardGameService BoardGameService { get; }

    private IHaptics _haptics = new NoHaptics();
    private bool _isInitialized, _enableVibrations = true;

    /// <summary>Whether it's the player's turn. The opponent's turn sounds quieter.</summary>
    private bool _isOwnTurn = true;

    public Noise? StoneLandingNoise { get => _ownStones.Landing; set => _ownStones.Landing = value; }
    public Noise? CaptureNoise { get; set; } = new(BoardSounds.CaptureStart);
    public Noise? ExtraTurnNoise { get; set; } = new(MatchSounds.ExtraTurn);

    /// <summary>If set, used instead of the machine's own haptics, which follow the settings.</summary>
    public IHaptics? Haptics { get; init; }

    public string MoveListenerType => MoveType.All;

    public bool IsBusy => false;

    private StoneSounds Stones => _isOwnTurn ? _ownStones : _opponentsStones;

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

    /// <param name="name">The name of a move or a boost. Many have no sound of their own.</param>
    public static void PlayMove(string name, bool isOwn = true)
    {
        if (!MoveNoises.TryGetValue(name, out var noises)) return;
        var noise = isOwn ? noises.Own : noises.Opponents;
        noise?.Play();
    }

    public static void PlayEnd(bool isWon) => Play(isWon ? WonNoise : LostNoise);

    public void SetVibrationEnabled(bool enabled) => _enableVibrations = enabled;

    public void OnMove(ProcessedMove processedMove)
    {
        var data = processedMove.MovePlayed.MoveData;
        if (BoardGameService.VarnoloCoreService?.LastGameMatchData is { } match)
        {
            if (data.TellsRoundWinner(match.MatchParameters, out var hasPlayerWon)) PlayEnd(hasPlayerWon);
            _isOwnTurn = IsOwnTurnAfter(data, match);
        }
        var name = (data as BoostMoveData)?.BoostType ?? processedMove.MoveType;
        PlayMove(name, _isOwnTurn);
        if (_enableVibrations && MoveVibrations.TryGetValue(name, out var vibrate)) vibrate(_haptics);
        PlayStones(data);
    }

    private bool IsOwnTurnAfter(MoveData? data, MatchData match) => data switch
    {
        // The stones are laid out, which belongs to neither player and sounds as quiet as the opponent's turn.
        StartRoundMoveData => false,
        StartTurnMoveData turn => match.IsPlayedHere(turn.TurnPlayerId),
        ContinueMoveData turn => match.IsPlayedHere(turn.TurnPlayerId),
        _ => _isOwnTurn,
    };

    /// <summary>Plays what the stones do at the beginning of a move. Their landings are heard later; see <see cref="OnStoneLanding"/>.</summary>
    private void PlayStones(MoveData? data)
    {
        switch (data)
        {
            case CaptureMoveData when _isOwnTurn:
                Play(_captureEndNoise);
                break;
            case StartRoundMoveData:
                Stones.Begin();
                break;
            case SowMoveData sow:
                Stones.Begin();
                StartRoutine(PlayStoneLaunches(sow.StoneCount));
                break;
        }
    }

    private void OnStoneLanding(int slotIndex)
    {
        var slot = FindSlot(slotIndex);
        Play(Stones.Land(slot?.StoneCount ?? 0, slot?.IsStore == true));
        VibrateForLanding();
    }

    private void OnCaptureLanding()
    {
        if (_isOwnTurn) StartRoutine(PlayCaptureStart());
        else Play(Stones.Land(stones: 1, isStore: false));
        VibrateForLanding();
    }

    private void OnExtraMoveLanding()
    {
        Play(_isOwnTurn ? ExtraTurnNoise : Stones.Land(stones: 1, isStore: true));
        VibrateForLanding();
    }

    /// <summary>A sound that either player can cause. The opponent's is quieter and lower.</summary>
    private static (Noise? Own, Noise? Opponents) OfEitherPlayer(AudioClip clip) => (new(clip, Noise.SlightVariation), Noise.AfarAndLower(clip));

    /// <summary>A sound that belongs to neither player, so it's the same in both players' turns.</summary>
    private static (Noise? Own, Noise? Opponents) OfGame(AudioClip clip)
    {
        var noise = new Noise(clip);
        return (Own: noise, Opponents: noise);
    }

    private SlotData? FindSlot(int slotIndex) =>
        BoardGameService.VarnoloCoreService?.LastGameMatchData.TryGetLastBoardState(out var board) == true ? board.Slots.ElementAtOrDefault(slotIndex) : null;

    private void VibrateForLanding()
    {
        if (_enableVibrations) _haptics.Pop();
    }

    private static void Play(Noise? noise)
    {
        if (noise == null) Log.Warning("[BoardGameSFX] Attempted to play null noise");
        else noise.Play();
    }

    /// <summary>
    /// Plays the capture sound so that it ends when the stone has come to rest. If
    /// there is enough time before the sound starts, the stone's landing is heard first.
    /// </summary>
    private IEnumerator PlayCaptureStart()
    {
        var delay = BoardGameService.StoneSpeedConfig.GetEffectiveBounceDuration() - (CaptureNoise?.AudioClip?.Sound.Seconds ?? 0);
        if (delay > MinCaptureDelay)
        {
            Play(Stones.Land(stones: 1, isStore: false));
            yield return Wait.Seconds(delay);
        }
        Play(CaptureNoise);
    }

    private IEnumerator PlayStoneLaunches(int count)
    {
        // Keep the sounds of this turn, because the next one may begin before the last stone is launched.
        var stones = Stones;
        var delay = BoardGameService.StoneSpeedConfig.GetEffectiveStoneLaunchDelay();
        for (var launched = 0; launched < count; launched++)
        {
            Play(stones.Launch);
            yield return Wait.Seconds(delay);
        }
    }
}
