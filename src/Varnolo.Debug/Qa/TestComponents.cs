using System.Collections;
using System.Numerics;
using Stagix;
using Varnolo.Avatars.Rig;
using Varnolo.Core.Timing;
using Varnolo.Core.Utilities;
using Varnolo.Debug.Overlay;
using Varnolo.Languages;
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Online.Ranks;
using Varnolo.Players;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Prizes;
using Varnolo.Players.Profiles;
using Varnolo.Sound;
using Varnolo.Ui.Match.Boosts;
using Varnolo.Ui.Online;
using Varnolo.Ui.Online.Ranks;
using Varnolo.Ui.Results;
using Varnolo.Ui.Results.Prizes;
using Varnolo.Ui.Toolkit.Effects;
using Varnolo.Ui.Toolkit.Motion;
using Varnolo.Ui.Toolkit.Utilities;
using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Debug.Qa;

// Small components that try one piece of the game by hand, from a scene of one's own. The list of marked methods shows what they do.

/// <summary>An example of everything that can be marked.</summary>
internal sealed class ExampleScript : Stagelet
{
    public bool TestValue { get; set; }
    public int Design { get; set; }
    public string TDesignValue { get; set; } = "";

    public void Foobar(string grown) => Log.Info($"{grown} Foo Bar");

    public void RunFooBar() => Log.Info("Run Foo Bar");

    public void HarmlessFooBar() => Log.Info("Harmless Foo Bar Run");
}

/// <summary>Holds a member of every kind for the test fields, and a button that comes and goes.</summary>
internal sealed class ProbexTestScript : QAScript
{
    public sealed record Fool(bool Rad, int Coal);

    public bool Toggle { get; set; }
    public int Integer { get; set; }
    public float Floater { get; set; }
    public double Doubler { get; set; }
    public string Text { get; set; } = "";
    public Vector3 Vector { get; set; }
    public Fool? OneFool { get; set; }
    public List<Fool> Fools { get; set; } = [];

    public Stageobject? UObject { get; set; }
    public List<Stageobject> Objects { get; set; } = [];

    private bool _wasDown;

    protected override IEnumerable<QAMethod> Buttons =>
        [new("Rocker", nameof(CheckProbexButton), this, CheckProbexButton) { ShouldShow = static () => IsQABUttonValid }];

    /// <summary>Drawn anew at each look.</summary>
    public static bool IsQABUttonValid => CoreU.Roll(.5f, useCoreRandom: false);

    public void CheckProbexButton() => Log.Info("Rocker Pressed");

    /// <summary>Tells which button the pointer has left.</summary>
    protected override void Update()
    {
        var pointer = Stage.Input.Pointer;
        if (_wasDown
                && !pointer.IsDown
                && Stage.Input.FindNodes(pointer.Position)
                        .Select(static node => node.Get<Button>())
                        .FirstOrDefault(static button => button != null) is { } button)
            Log.Info($"{button.Node.Name} {button.IsInteractable}");
        _wasDown = pointer.IsDown;
    }
}

internal sealed class EffectTestScript : Stagelet
{
    public required Effect Effect { get; init; }

    public void PlayEffect() => Timer.Run(() => Effect.Show(), 1);

    protected override void Start() => PlayEffect();
}

internal sealed class MoverTestScript : Stagelet
{
    public required Mover Mover { get; init; }
    public required Stagenode Source { get; init; }
    public required Stagenode Target { get; init; }

    public void Move()
    {
        Mover.SetOrigin(Source, TransformStateAffect.Full);
        Mover.MoveTo(Target);
    }
}

internal sealed class DuelRankTest : Stagelet
{
    public required DuelRankManager Ranks { get; init; }
    public required DuelRankDisplay DuelRankDisplay { get; init; }
    public RankChangeDisplay? RankChangeDisplay { get; init; }

    public void ShowRank(int rank)
    {
        DuelRankDisplay.Display(Ranks.DuelRankList, rank);
        RankChangeDisplay?.Display(rank);
    }

    public void ShowRankChange(int from, int by) => RankChangeDisplay?.ChangeRank(from, by, coins: 0);
}

/// <summary>Shows the boosts with which somebody goes into a duel.</summary>
internal sealed class PowerupTestScript : Stagelet
{
    public required Profile Player { get; init; }
    public string[] Powerups { get; init; } = [];

    public void Show() => Node.Add(new PvPVersusProfileSet(Player, Powerups, isRanked: false, static () => null, static () => null));
}

internal sealed class ExpressionTestScript : Stagelet
{
    public required AvatarControl AvatarControl { get; init; }
    public string Expression { get; set; } = ExpressionManager.DefaultExpressionType;

    public void TestExpression() => AvatarControl.ExpressionManager?.Play(Expression);
}

internal sealed class TestLanguage : Stagelet
{
    public required Label Text { get; init; }
    public required Label TmpText { get; init; }
    public required Stagemold Mold { get; init; }
    public string Ike { get; set; } = "";

    public void Stagemold()
    {
        Mold.Instantiate(Node);
        Stage.Scenes.Roots.SelectMany(static root => root.AllBelow<BoostTouchable>(onlyActive: false)).Print();
    }

    public void Read() => Text.Says = CombinedText.Untranslated(Ike);

    protected override void Start() => TmpText.Node.Parent?.Add(new Stagenode(TmpText.Node.Name) { new Label(TmpText.Style) { Says = TmpText.Says } });

    // Whoever else writes there loses.
    protected override void LateUpdate() => TmpText.Says = CombinedText.Untranslated("go");
}

internal sealed class TestNoise : Stagelet
{
    public required Noise Noise { get; init; }

    public void Play() => Noise.Play();
}

internal sealed class TestConfigurable : Stagelet
{
    public void LoadPaths()
    {
        StopWatch.Start();
        StopWatch.Lap();
    }
}

internal sealed class PrizeDisplayTest : Stagelet
{
    public required PrizeDisplayManager PrizeDisplayManager { get; init; }
    public required Prize Prize { get; init; }
    public List<Prize> Prizes { get; init; } = [];

    public void ShowPrize()
    {
        PrizeDisplayManager.Clear();
        PrizeDisplayManager.DisplayPrizes(Prizes);
    }

    protected override void Start() => Node.Add(new LinePrizeDisplayer(Prize));
}

/// <summary>Gives one node the place that another has within its parent.</summary>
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

internal sealed class TestEnumerable : Stagelet
{
    public int[] Nums { get; init; } = [];

    protected override void Start() => Log.Info($"{Nums.Length > 0}");
}

/// <summary>Lets one method stand in for another, which it calls in turn.</summary>
internal sealed class InterceptTestScript : Stagelet
{
    private readonly Intercept _intercept;

    public InterceptTestScript() => _intercept = Intercept.Method(Foo);

    protected override void Start()
    {
        Foo();
        _intercept.StartIntercepting(Instead);
        Foo();
    }

    private void Foo()
    {
        if (!_intercept.TryToIntercept()) Log.Info("Interceptee method called");
    }

    private void Instead()
    {
        Log.Info("Interceptor method called");
        _intercept.InvokeInterceptedMethod();
    }
}

internal sealed class Test : Stagelet
{
    public void WaitAnd(float time, Action action) => StartRoutine(Waiting(time, action));

    private static IEnumerator Waiting(float time, Action action)
    {
        yield return Wait.Seconds(time);
        action();
    }
}

// What these shall try is up to the scene that they stand in.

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

/// <summary>Tells how long a trial of signing in has taken.</summary>
internal sealed class Session
{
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

/// <summary>Marks a class with hooks for a test runner.</summary>
[AttributeUsage(AttributeTargets.Class)]
internal sealed class CallbackAttribute : Attribute;

/// <summary>Leaves the player's inventories without anybody who listens to them.</summary>
[Callback]
internal static class ProbexCleaner
{
    public static void Initialize() { }

    public static void Clean()
    {
        Log.Info("Custom cleaned");
        if (GameServices.Find<CharacterManager>()?.Player is not { } player) return;
        foreach (var inventory in (Inventory[])[
            player.MultiWareInventory,
            player.Inventory,
            player.EquippedInventory,
            player.UndiscoveredInventory,
            player.UndiscoveredMultiWareInventory,
        ])
            Inventory.ClearListeners(inventory);
    }
}
