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

/// <summary>A player's action that can be repeated.</summary>
internal sealed class TestAction(NavigationAction navigationAction) : TestPortion
{
    public NavigationAction NavigationAction { get; } = navigationAction;

    internal override bool IsUnderWay => NavigationAction.IsUnderWay;

    public override void Execute() => NavigationAction.Call();

    public string GetDescription() => NavigationAction.GetDescription();

    internal override Difference? FindObstacle(Stage stage) => NavigationAction.FindObstacle(stage);

    internal override string Write() => Words.Join([NavigationAction.Kind, .. NavigationAction.Write()]);
}

/// <summary>Something that is drawn over the game for a short time.</summary>
internal interface IGUIDrawer
{
    float GUITime { get; }

    /// <param name="progress">The fraction of <see cref="GUITime"/> that has passed, from 0 to 1.</param>
    void DrawGUI(DrawList list, float progress);
}

/// <summary>A player action that can be replayed. It finds its target itself, so it works with any window size and on any machine.</summary>
internal abstract class NavigationAction : IGUIDrawer
{
    /// <summary>Implemented by actions that are only recorded once they are over.</summary>
    public interface ITimeProvider
    {
        /// <summary>Returns the stage time when the action began, in seconds.</summary>
        double GetTime();
    }

    private Stageroutine? _routine;

    public virtual float GUITime => .25f;

    /// <summary>The first word of the action's text in the file.</summary>
    internal abstract string Kind { get; }

    internal bool IsUnderWay => _routine is { IsDone: false };

    /// <summary>Shows where the action takes place, and performs it.</summary>
    public void Call()
    {
        var manager = AutomatedTestManager.Instance!;
        manager.AddGUIDrawer(this);
        _routine = manager.StartRoutine(OnCall(manager.Stage));
    }

    public abstract string GetDescription();

    public virtual void DrawGUI(DrawList list, float progress) { }

    protected abstract IEnumerator OnCall(Stage stage);

    internal virtual Difference? FindObstacle(Stage stage) => null;

    internal abstract IEnumerable<string> Write();

    private protected static void Report(Stage stage, InputKind kind, Vector2 position, Vector2 steps = default) =>
        stage.Input.Report(new(kind, position) { Steps = steps, IsReplayed = true });
}
