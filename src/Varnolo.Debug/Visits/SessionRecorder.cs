using Stagix;
using Varnolo.Languages;

namespace Varnolo.Debug.Visits;

/// <summary>Records what a tester does, and the checks that they add.</summary>
/// <param name="reseedRandom">Reseeds the random generators after an action.</param>
internal sealed class SessionRecorder(TestSequence session, Stage stage, Action reseedRandom) : INavigationActionListener, IDisposable
{
    private Navigator[] _navigators = [];
    private ElementSelection? _selection;

    /// <summary>The stage time when the recording began, or null before that.</summary>
    private double? _startTime;

    public TestSequence Session => session;

    /// <summary>Whether the tester is selecting elements that must be present during a replay.</summary>
    public bool IsSelecting => _selection is { IsOver: false };

    public void Begin()
    {
        _startTime = stage.Clock.Time;
        session.RecordWindow(stage.View.PixelWidth, stage.View.PixelHeight, Translator.Locale);
        _navigators = Navigator.MakeAll();
        foreach (var navigator in _navigators) navigator.StartListeningAndRecording(this);
    }

    /// <summary>Ends the recording with a final check of the screen.</summary>
    public void End()
    {
        _selection?.Dispose();
        foreach (var navigator in _navigators) navigator.StopListeningAndRecording();
        Record(new EndConfirm());
    }

    public void Dispose() => _selection?.Dispose();

    /// <summary>Adds a step to the recording: an action of the player or a check.</summary>
    public void Record(TestPortion step)
    {
        if (step.ScreenState == ScreenState.Unknown) step.ScreenState = ScreenState.Now;
        // Some actions are only recorded when they are over.
        var time = step is NavigationAction.ITimeProvider action ? action.GetTime() : stage.Clock.Time;
        step.Time = _startTime == null ? 0 : (float)Math.Max(0, time - _startTime.Value);
        session.Record(step);
    }

    void INavigationActionListener.OnExecutedNavigation(NavigationAction action, ScreenState? screenState)
    {
        action.ScreenState = screenState ?? ScreenState.Now;
        Record(action);
        reseedRandom();
    }

    public void ToggleSelection()
    {
        if (IsSelecting) _selection!.Dispose();
        else _selection = new(stage, Record);
    }

    /// <summary>Handles input before the game does. Returns true if the game mustn't receive it.</summary>
    public bool TakeInput(InputReport report)
    {
        if (IsSelecting) return _selection!.TakeInput(report);
        if (!Navigator.IsSuspended)
            foreach (var navigator in _navigators) navigator.OnReport(report);
        return false;
    }

    public void Update()
    {
        foreach (var navigator in _navigators) navigator.Update();
    }

    public void Draw(DrawList list)
    {
        if (IsSelecting) _selection!.Draw(list);
    }
}
