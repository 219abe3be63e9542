using System.Collections;
using System.Numerics;
using Stagix;

namespace Varnolo.Debug.Visits;

/// <summary>One line of a recorded session: a player action or a check.</summary>
public abstract class TestPortion
{
    /// <summary>Seconds since the start of the session.</summary>
    public float Time { get; set; }

    internal ScreenState ScreenState { get; set; } = ScreenState.Unknown;

    /// <summary>The line number in the session's file.</summary>
    internal int Line { get; set; }

    /// <summary>Whether the action is still in progress.</summary>
    internal virtual bool IsUnderWay => false;

    public abstract void Execute();

    /// <summary>Returns the difference that keeps this step from being executed, or null if there is none.</summary>
    internal abstract Difference? FindObstacle(Stage stage);

    /// <summary>Returns the text of the line without the time.</summary>
    internal abstract string Write();

    public sealed override string ToString() => Write();
}

/// <summary>Something that is drawn over the game for a short time.</summary>
internal interface IGUIDrawer
{
    float GUITime { get; }

    /// <param name="progress">The fraction of <see cref="GUITime"/> that has passed, from 0 to 1.</param>
    void DrawGUI(DrawList list, float progress);
}

/// <summary>A player action that can be replayed. It finds its target itself, so it works with any window size and on any machine.</summary>
internal abstract class NavigationAction : TestPortion, IGUIDrawer
{
    /// <summary>Implemented by actions that are only recorded once they are over.</summary>
    public interface ITimeProvider
    {
        /// <summary>Returns the stage time when the action began, in seconds.</summary>
        double GetTime();
    }

    private Stageroutine? _routine;

    public virtual float GUITime => .25f;

    /// <summary>The first word of the action's line in the file.</summary>
    internal abstract string Kind { get; }

    internal sealed override bool IsUnderWay => _routine is { IsDone: false };

    /// <summary>Shows where the action takes place, and performs it.</summary>
    public sealed override void Execute()
    {
        var manager = AutomatedTestManager.Instance!;
        manager.AddGUIDrawer(this);
        _routine = manager.StartRoutine(OnCall(manager.Stage));
    }

    public abstract string GetDescription();

    public virtual void DrawGUI(DrawList list, float progress) { }

    protected abstract IEnumerator OnCall(Stage stage);

    internal override Difference? FindObstacle(Stage stage) => null;

    internal sealed override string Write() => Words.Join([Kind, .. WriteDetails()]);

    /// <summary>Returns the words that follow the kind.</summary>
    private protected abstract IEnumerable<string> WriteDetails();

    private protected static void Report(Stage stage, InputKind kind, Vector2 position, Vector2 steps = default) =>
        stage.Input.Report(new(kind, position) { Steps = steps, IsReplayed = true });
}
