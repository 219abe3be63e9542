using Stagix;

namespace Varnolo.Debug.Visits;

/// <summary>
/// Executes the steps of a recorded session. Each step waits for its recorded time and then until its target is ready, so the result doesn't
/// depend on the machine's speed.
/// </summary>
/// <param name="reseedRandom">Reseeds the random generators for the next step.</param>
internal sealed class StepPlayer(TestSequence session, Stage stage, Action reseedRandom)
{
    /// <summary>How late a step can be before the replay fails, in seconds of stage time.</summary>
    private const float Timeout = 10;

    private const int MaxCharacters = 400;

    private double _lastStepTime;
    private bool _waitsForMove;
    private int _movesBeforeStep;

    /// <summary>The number of steps that have been executed so far.</summary>
    public int ExecutedCount { get; private set; }

    /// <summary>The step that was executed last, or null before the first one. Its action can still be in progress.</summary>
    public TestPortion? LastStep => ExecutedCount == 0 ? null : session.Steps[ExecutedCount - 1];

    public bool IsOver { get; private set; }

    /// <summary>Three lines that describe why the replay failed: the step, what was expected, and what was found. Null if it hasn't failed.</summary>
    public string? Failure { get; private set; }

    private TestPortion? NextStep => ExecutedCount == session.Steps.Count ? null : session.Steps[ExecutedCount];

    /// <summary>Executes the next step if the last one is over and the game is ready. Called in every frame.</summary>
    /// <param name="elapsed">The stage time since the start of the session, in seconds.</param>
    public void Update(double elapsed)
    {
        ReseedAfterMove();
        if (LastStep is { IsUnderWay: true } lastStep)
        {
            // The action itself can't have taken longer than the recording up to it.
            var maxDuration = lastStep.Time;
            if (elapsed > _lastStepTime + maxDuration + Timeout) Fail("the previous step to finish", "it is still in progress");
            return;
        }
        var step = NextStep;
        if (step == null)
        {
            IsOver = true;
            return;
        }
        var previousTime = LastStep?.Time ?? 0;
        var due = _lastStepTime + step.Time - previousTime;
        if (elapsed < due) return;
        var difference = FindDifference(step);
        if (difference == null) Execute(step, elapsed);
        else if (elapsed > due + Timeout) Fail(difference.Expected, difference.Actual);
    }

    /// <summary>Ends the replay at the next step.</summary>
    public void Fail(string expected, string actual)
    {
        var location = NextStep == null ? $"{session.FilePath}: after the last step" : $"{session.FilePath}:{NextStep.Line}: {NextStep}";
        Failure = $"{location}\n  expected: {InOneLine(expected)}\n  found: {InOneLine(actual)}";
        IsOver = true;
    }

    /// <summary>A tap on a pit is recorded when it results in a move, so that is also when the random generators are reseeded.</summary>
    private void ReseedAfterMove()
    {
        if (!_waitsForMove || OwnMoves.Count <= _movesBeforeStep) return;
        _waitsForMove = false;
        reseedRandom();
    }

    /// <summary>Returns how the game differs from what the step needs, or null if the step can be executed.</summary>
    private Difference? FindDifference(TestPortion step)
    {
        var now = ScreenState.Now;
        return step.ScreenState.CompareScreen(now) ?? step.FindObstacle(stage) ?? step.ScreenState.CompareBoard(now);
    }

    private void Execute(TestPortion step, double elapsed)
    {
        ExecutedCount++;
        _lastStepTime = elapsed;
        _waitsForMove = step is PitNavigationAction;
        _movesBeforeStep = OwnMoves.Count;
        step.Execute();
    }

    private static string InOneLine(string text)
    {
        var line = text.ReplaceLineEndings(" ");
        return line.Length > MaxCharacters ? $"{line[..MaxCharacters]}…" : line;
    }
}
