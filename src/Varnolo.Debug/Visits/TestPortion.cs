using System.Collections;
using System.Numerics;
using Stagix;

namespace Varnolo.Debug.Visits;

/// <summary>One line of a visit: something that was done, or a look at what must be there.</summary>
public abstract class TestPortion
{
    /// <summary>Seconds since the visit began.</summary>
    public float Time { get; set; }

    internal Sight Sight { get; set; } = Sight.Unknown;

    /// <summary>Where it stands in its file.</summary>
    internal int Line { get; set; }

    /// <summary>Whether what it has begun still goes on.</summary>
    internal virtual bool IsUnderWay => false;

    public abstract void Execute();

    /// <summary>What is not yet as it must be.</summary>
    internal abstract Difference? FindObstacle(Stage stage);

    /// <summary>Its line without the time.</summary>
    internal abstract string Write();

    public sealed override string ToString() => Write();
}

/// <summary>Something that a player does, and that can be done again.</summary>
internal sealed class TestAction(NavigationAction navigationAction) : TestPortion
{
    public NavigationAction NavigationAction { get; } = navigationAction;

    internal override bool IsUnderWay => NavigationAction.IsUnderWay;

    public override void Execute() => NavigationAction.Call();

    public string GetDescription() => NavigationAction.GetDescription();

    internal override Difference? FindObstacle(Stage stage) => NavigationAction.FindObstacle(stage);

    internal override string Write() => Words.Join([NavigationAction.Kind, .. NavigationAction.Write()]);
}

/// <summary>Something that is drawn over the game for a moment.</summary>
internal interface IGUIDrawer
{
    float GUITime { get; }

    /// <param name="share">How much of its time has passed, from 0 to 1.</param>
    void DrawGUI(DrawList list, float share);
}

/// <summary>An operation of the player. It finds by itself what it needs, whatever window and machine it runs on.</summary>
internal abstract class NavigationAction : IGUIDrawer
{
    /// <summary>An action that has begun earlier than it is told.</summary>
    public interface ITimeProvider
    {
        /// <summary>In seconds of the stage.</summary>
        double GetTime();
    }

    private Stageroutine? _routine;

    public virtual float GUITime => .25f;

    /// <summary>The first word of its line.</summary>
    internal abstract string Kind { get; }

    internal bool IsUnderWay => _routine is { IsDone: false };

    /// <summary>Shows where it happens, and does it.</summary>
    public void Call()
    {
        var manager = AutomatedTestManager.Instance!;
        manager.AddGUIDrawer(this);
        _routine = manager.StartRoutine(OnCall(manager.Stage));
    }

    public abstract string GetDescription();

    public virtual void DrawGUI(DrawList list, float share) { }

    protected abstract IEnumerator OnCall(Stage stage);

    internal virtual Difference? FindObstacle(Stage stage) => null;

    internal abstract IEnumerable<string> Write();

    private protected static void Report(Stage stage, InputKind kind, Vector2 position, Vector2 steps = default) =>
        stage.Input.Report(new(kind, position) { Steps = steps, IsReplayed = true });
}
