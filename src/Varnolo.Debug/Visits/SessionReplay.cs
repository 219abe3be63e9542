using Stagix;

namespace Varnolo.Debug.Visits;

/// <summary>Replays a session. The replay fails if a step can't be executed, or as soon as an error is logged.</summary>
/// <param name="reseedRandom">Reseeds the random generators for the next step.</param>
internal sealed class SessionReplay(TestSequence session, Stage stage, Action reseedRandom) : ILogSink
{
    private readonly StepPlayer _player = new(session, stage, reseedRandom);

    /// <summary>The clock of the game, if it follows the frames of the replay.</summary>
    private readonly StageTime? _time = GameClock.Source as StageTime;

    /// <summary>The first error in the log, from any thread.</summary>
    private string? _error;

    public TestSequence Session => session;

    /// <inheritdoc cref="StepPlayer.ExecutedCount"/>
    public int ExecutedCount => _player.ExecutedCount;

    public bool IsOver => _player.IsOver;

    /// <inheritdoc cref="StepPlayer.Failure"/>
    public string? Failure => _player.Failure;

    public bool HasError => Volatile.Read(ref _error) != null;

    public void AdvanceTime(float seconds) => _time?.Advance(seconds);

    /// <summary>Executes the next step when it's due, or ends the replay. Called in every frame.</summary>
    /// <param name="elapsed">The stage time since the start of the session, in seconds.</param>
    public void Update(double elapsed)
    {
        var error = Volatile.Read(ref _error);
        if (error != null) _player.Fail(expected: "no error in the log", actual: error);
        else _player.Update(elapsed);
    }

    /// <summary>Handles input before the game does. Returns true if the game mustn't receive it.</summary>
    public bool TakeInput(InputReport report)
    {
        if (!report.IsReplayed)
        {
            // The user's input must not reach the game. It may only end what they held when the replay began: a key, or all presses at once.
            var endsEarlierInput = report.Kind is InputKind.KeyUp or InputKind.LetGo;
            return !endsEarlierInput;
        }
        // Reseed the random generators at the same moments as during the recording: when an action ends, unless it's a tap on a pit.
        var endsAction = report.Kind is InputKind.Release or InputKind.Key or InputKind.Text;
        if (endsAction && _player.LastStep is NavigationAction and not PitNavigationAction) reseedRandom();
        return false;
    }

    void ILogSink.Write(LogLevel level, string message, Exception? exception)
    {
        if (level < LogLevel.Error) return;
        var text = exception == null ? message : $"{message} {exception.GetType().Name}: {exception.Message}";
        Interlocked.CompareExchange(ref _error, text, comparand: null);
    }
}
