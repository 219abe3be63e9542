using System.Collections;
using Stagix;
using Varnolo.Core.Timing;
using Varnolo.Core.Utilities;
using Varnolo.Debug.Overlay;
using Varnolo.LegacyBoard.Flow;
using Varnolo.Players;
using Varnolo.Players.Mercantile;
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

/// <summary>Tests whether an editor has stored a list of numbers. Logs "True" if the list contains any.</summary>
internal sealed class TestEnumerable : Stagelet
{
    public int[] Nums { get; init; } = [];

    protected override void Start() => Log.Info($"{Nums.Length > 0}");
}

/// <summary>Tests an <see cref="Intercept"/> whose replacement method also calls the original.</summary>
internal sealed class InterceptTestScript : Stagelet
{
    private readonly Intercept _intercept;

    public InterceptTestScript() => _intercept = Intercept.Method(Foo);

    protected override void Start()
    {
        Foo();
        _intercept.StartIntercepting(Replacement);
        Foo();
    }

    private void Foo()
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

// The following components only mark a test scene, or hold what a tester has assigned to them. The scenes work without further code.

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

/// <summary>
/// Logs how long a test sign-in takes. The code that signs in calls <see cref="LogIn"/> first, and then the method for the result.
/// </summary>
internal sealed class Session
{
    /// <summary>Logs the data that the test sends, and starts the stopwatch.</summary>
    public void LogIn()
    {
        Log.Info("""{"carge":"test"}""");
        StopWatch.Start();
    }

    public void OnLoginSuccessful() => Finish("Put successful");

    public void OnLoginFailed(Exception error)
    {
        Log.Error(error.Message);
        Finish("Failed to put");
    }

    private static void Finish(string outcome)
    {
        Log.Info(outcome);
        StopWatch.Lap();
    }
}

/// <summary>Marks a class whose methods a test runner can call before and after a test.</summary>
[AttributeUsage(AttributeTargets.Class)]
internal sealed class CallbackAttribute : Attribute;

/// <summary>Removes all listeners of the player's inventories after a test, so that they don't affect the next one.</summary>
[Callback]
internal static class ProbexCleaner
{
    /// <summary>Called before a test. There is nothing to prepare.</summary>
    public static void Initialize() { }

    public static void Clean()
    {
        Log.Info("Custom cleaned");
        if (GameServices.Find<CharacterManager>()?.Player is not { } player) return;
        Inventory[] inventories =
        [
            player.MultiWareInventory,
            player.Inventory,
            player.EquippedInventory,
            player.UndiscoveredInventory,
            player.UndiscoveredMultiWareInventory,
        ];
        foreach (var inventory in inventories) Inventory.ClearListeners(inventory);
    }
}
