using System.Collections;
using Stagix;
using Varnolo.Core.Utilities;
using Varnolo.LegacyBoard.Flow;
using Varnolo.Ui.Toolkit.Utilities;

namespace Varnolo.Debug.Qa;

// Small components for testing one part of the game manually, in a scene of their own.

/// <summary>
/// Tests nodes that resize with their parent. The second child must take up the same part of its parent as the first child does.
/// </summary>
internal sealed class RecTestScript : Stagelet
{
    public required Stagenode Parent1 { get; init; }
    public required Stagenode Child1 { get; init; }
    public required Stagenode Child2 { get; init; }

    protected override void Start()
    {
        var range = CoreU.GetRangeWithinRectTransform(Parent1, Child1);
        Log.Info($"{range}");
        CoreU.ApplyRangeWithinRectTransform(Child2, range);
    }

    protected override void Update() => Log.Info($"{Child2.SizeDelta}");
}

/// <summary>Tests whether the scene's editor has saved a list of numbers: the log must contain "True".</summary>
internal sealed class TestEnumerable : Stagelet
{
    public int[] Nums { get; init; } = [];

    protected override void Start() => Log.Info($"{Nums.Length > 0}");
}

/// <summary>
/// Tests an <see cref="Intercept"/> whose replacement also calls the original. The log must contain the original's message, then the replacement's, then the
/// original's again.
/// </summary>
internal sealed class InterceptTestScript : Stagelet
{
    private readonly Intercept _intercept;

    public InterceptTestScript() => _intercept = new Intercept(Original);

    protected override void Start()
    {
        Original();
        _intercept.StartIntercepting(Replacement);
        Original();
    }

    private void Original()
    {
        if (!_intercept.TryToIntercept()) Log.Info("Interceptee method called");
    }

    private void Replacement()
    {
        Log.Info("Interceptor method called");
        _intercept.InvokeInterceptedMethod();
    }
}

/// <summary>Runs an action after a delay, for tests that have no component of their own.</summary>
internal sealed class Test : Stagelet
{
    public void WaitAnd(float time, Action action) => StartRoutine(Waiting(time, action));

    private static IEnumerator Waiting(float time, Action action)
    {
        yield return Wait.Seconds(time);
        action();
    }
}

// Components without a function. They do nothing, and nothing uses them or their properties at present.

internal sealed class AnalyticsTest : Stagelet;

internal sealed class PageChangeTestScript : Stagelet;

internal sealed class PointRankTestScript : Stagelet;

internal sealed class ProbexTimeElapser : Stagelet;

internal sealed class TestVersionLocker : Stagelet;

internal sealed class TestLanguageStagemold : Stagelet { public string Loco { get; set; } = ""; }

internal sealed class EditorClientLiveSampleInput : Stagelet { public string Sample { get; set; } = ""; }

internal sealed class MindBoardTest : Stagelet
{
    internal LegacyBoard.Board? Board { get; init; }
    internal AIController? AIController { get; init; }
    internal PlayerController? PlayerController { get; init; }
}
