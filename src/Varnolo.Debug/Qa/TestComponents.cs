using System.Numerics;
using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Debug.Qa;

// The cheat "probe" adds these two components.

/// <summary>
/// Shows testers how the QA mode works with components: they can call the methods from the list, and change the properties. The methods only log that they were
/// called, and the names have no meaning.
/// </summary>
internal sealed class ExampleScript : Stagelet, ITestComponent
{
    public bool TestValue { get; set; }
    public int Design { get; set; }
    public string TDesignValue { get; set; } = "";

    public IEnumerable<ProbexMethod> Methods =>
    [
        new("Foobar", Foobar),
        // The name in the list can differ from the method's.
        new("Check Victory", RunFooBar),
        new("Harmless Foo Bar", HarmlessFooBar),
    ];

    public IEnumerable<string> Fields => [nameof(Design), nameof(TDesignValue)];

    public void Foobar(string grown) => Log.Info($"{grown} Foo Bar");

    public void RunFooBar() => Log.Info("Run Foo Bar");

    public void HarmlessFooBar() => Log.Info("Harmless Foo Bar Run");
}

/// <summary>
/// Tests the QA mode itself. It has a property of every type that the test fields support, and a button that appears and disappears at random.
/// </summary>
internal sealed class ProbexTestScript : QAScript, ITestComponent
{
    /// <summary>A sample of a record, which test fields store as JSON. The names have no meaning.</summary>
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

    public IEnumerable<ProbexMethod> Methods => [];

    public IEnumerable<string> Fields => [nameof(Toggle), nameof(Integer), nameof(Floater), nameof(Doubler), nameof(Text), nameof(Vector)];

    protected override IEnumerable<QAMethod> Buttons =>
        [new("Rocker", nameof(CheckProbexButton), this, CheckProbexButton) { ShouldShow = ShowInHalfOfAllFrames }];

    internal static bool ShowInHalfOfAllFrames() => CoreU.Roll(.5f, useCoreRandom: false);

    public void CheckProbexButton() => Log.Info("Rocker Pressed");

    /// <summary>Logs the button over which the pointer was released.</summary>
    protected override void Update()
    {
        var pointer = Stage.Input.Pointer;
        var isReleased = _wasDown && !pointer.IsDown;
        _wasDown = pointer.IsDown;
        if (!isReleased) return;
        var button = Stage.Input.FindNodes(pointer.Position).Select(static node => node.Get<Button>()).FirstOrDefault(static button => button != null);
        if (button != null) Log.Info($"{button.Node.Name} {button.IsInteractable}");
    }
}
