using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Sound;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Match;

/// <summary>
/// Shows the time left for a turn as a draining tube. It pulses in the last five seconds, with a sound if it's the player's turn. Hidden in matches without a
/// time limit.
/// </summary>
internal sealed partial class TimedTurnsDisplay : StageletServiceReceiver
{
    private const float Margin = 8;

    private static readonly int CountdownSeconds = MatchSounds.LastSeconds.Length;

    private static readonly Sprite Plenty = Fluid(ColorScheme.Go), Half = Fluid(ColorScheme.Sun), Little = Fluid(ColorScheme.Opponent);

    private readonly Picture _fill = new() { FillDirection = FillDirection.Up };
    private readonly Label _seconds = new(ColorScheme.Frame.TextStyle(40));
    private readonly ClipPlayer _beat = new(Motions.Bump);
    private readonly Noise[] _ticks = [.. MatchSounds.LastSeconds.Select(static clip => new Noise(clip))];
    private readonly Stagenode _tube = new("Tube");

    [Injected] private partial IBoardGameService? BoardGameService { get; }
    [Injected] private partial GameModeManager? GameModeManager { get; }
    [Injected] private partial IGeneralConfigProvider GeneralConfig { get; }

    private float _remaining, _sinceTurn;
    private int _shownSeconds = -1;

    /// <summary>Called if the window isn't focused while the time for a turn in a level is running.</summary>
    public Action? PlayerLeft { get; init; }

    protected override void Awake()
    {
        base.Awake();
        // Beside a sideways board, the tube is larger, but not longer than the board.
        _tube.Add(new TurnsWithBoard(Rect.Around(0, 80, 0, -160)));
        _tube.Add(new Picture(SlabArt.Groove));
        _tube.Add(new Stagenode("Time") { _fill }.Fill(Margin));
        var seconds = new Stagenode("Seconds", Rect.Around(0, 8, 88, 76))
        {
            _beat,
            new Picture(SlabArt.Slab(ColorScheme.Frame, SlabArt.Pill, 8)),
            _seconds,
        };
        seconds.Anchor = new(.5f, 1);
        _tube.Add(seconds);
        Node.Add(_tube.Fill());
        _tube.Active = false;
    }

    protected override void OnEnable() => _tube.Active = false;

    protected override void OnFocusChanged(bool focused) => NotifyIfAway();

    protected override void Update()
    {
        var wasRunning = _tube.Active;
        if (FindTime() is not { } time)
        {
            _tube.Active = false;
            return;
        }
        // Hide the tube before the first turn, because the time isn't running yet.
        _tube.Active = time.Remaining > 0 || wasRunning;
        if (!wasRunning) NotifyIfAway();
        if (_tube.Active) Show(Math.Clamp(time.Remaining, 0, time.Whole), time.Whole);
    }

    /// <summary>Reports that the player is away. They may leave while the time is running, or already be away when it starts.</summary>
    private void NotifyIfAway()
    {
        if (!Stage.HasFocus && _tube.Active && GameModeManager?.CurrentLevel != null) PlayerLeft?.Invoke();
    }

    /// <summary>Returns the time left for the current turn and the time for a whole turn, in seconds. Null if there is no time limit.</summary>
    private (float Remaining, float Whole)? FindTime()
    {
        if (GameModeManager?.CurrentGameMode is { } olderGame) return olderGame.Board.TurnTime;
        if (BoardGameService?.VarnoloCoreService is not { } match) return null;
        if (!match.TryGetMatchModifier<TimedModeModifier>(MatchModifierType.TimedMode, out var mode) || mode.InitialTimerDuration <= 0) return null;
        return (match.GetTurnTimerRemainingTime(), mode.InitialTimerDuration);
    }

    private bool IsOwnTurn
    {
        get
        {
            if (GameModeManager?.CurrentGameMode is { } olderGame) return olderGame.Board.IsOwnTurn;
            // The match is ahead of the display: it may already be the player's turn while the opponent's stones are still moving.
            if (BoardGameService?.VarnoloCoreService is not { LastGameMatchData: { } match } service || service.AreListenersBusy()) return false;
            return match.TryGetLastTurn(out var turn) && match.IsPlayedHere(turn.TurnPlayerId) && !turn.IsRoundDecided();
        }
    }

    private static Sprite Fluid(ColorScheme colorScheme) => SlabArt.Slab(colorScheme, SlabArt.Pill, 0);

    /// <summary>Shows the time left. When a turn begins, the tube refills gradually.</summary>
    private void Show(float remaining, float whole)
    {
        // The time left only increases when a turn begins.
        var isNewTurn = remaining > _remaining;
        _sinceTurn = isNewTurn ? 0 : _sinceTurn + Stage.Clock.Delta;
        _remaining = remaining;
        var share = remaining / whole;
        var refillSeconds = GeneralConfig.Data.RoundTimerLerpDuration;
        var refillProgress = refillSeconds > 0 ? Math.Min(1, _sinceTurn / refillSeconds) : 1;
        _fill.Fill = float.Lerp(_fill.Fill, share, refillProgress);
        _fill.Sprite = share switch
        {
            > .5f => Plenty,
            > .25f => Half,
            _ => Little,
        };
        ShowSeconds(remaining);
    }

    /// <summary>Shows the number of seconds left. It pulses in the last seconds.</summary>
    private void ShowSeconds(float remaining)
    {
        var seconds = (int)MathF.Ceiling(remaining);
        if (seconds == _shownSeconds) return;
        var isCountingDown = seconds < _shownSeconds && seconds <= CountdownSeconds;
        _shownSeconds = seconds;
        _seconds.SetNumber(seconds);
        _seconds.Color = seconds <= CountdownSeconds ? ColorScheme.Opponent.Top : Color.White;
        if (!isCountingDown) return;
        _beat.Play();
        if (seconds > 0 && IsOwnTurn) _ticks[seconds - 1].Play();
    }
}
