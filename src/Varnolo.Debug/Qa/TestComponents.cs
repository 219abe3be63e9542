using System.Numerics;
using Stagix;
using Varnolo.Avatars.Rig;
using Varnolo.Core.Timing;
using Varnolo.Core.Utilities;
using Varnolo.Languages;
using Varnolo.Match.Online.Ranks;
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
using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Debug.Qa;

// Small components for testing one part of the game manually. The cheat "probe" adds the first two. To use one of the others, add it to a
// node beside the part that it tests, start the game, press Q, tick "List" and call its methods.

/// <summary>
/// An example for <see cref="MarkedMembers"/>: its methods appear in the list, and its values can be changed. The methods only log that they were called.
/// </summary>
internal sealed class ExampleScript : Stagelet
{
    public bool TestValue { get; set; }
    public int Design { get; set; }
    public string TDesignValue { get; set; } = "";

    public void Foobar(string grown) => Log.Info($"{grown} Foo Bar");

    public void RunFooBar() => Log.Info("Run Foo Bar");

    public void HarmlessFooBar() => Log.Info("Harmless Foo Bar Run");
}

/// <summary>
/// Tests the QA tools themselves. It has a property of every type that the test fields support, and a button that appears and disappears at random.
/// </summary>
internal sealed class ProbexTestScript : QAScript
{
    /// <summary>A sample of a record, which is stored as JSON.</summary>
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

    /// <summary>Whether the button is shown. It is drawn anew each time, to test buttons that come and go.</summary>
    public static bool IsQABUttonValid => CoreU.Roll(.5f, useCoreRandom: false);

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

/// <summary>Shows an effect after a second, at the start and when called.</summary>
internal sealed class EffectTestScript : Stagelet
{
    public required Effect Effect { get; init; }

    public void PlayEffect() => Timer.Run(() => Effect.Show(), 1);

    protected override void Start() => PlayEffect();
}

/// <summary>Moves a node from one place to another.</summary>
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

/// <summary>Shows a rank in online matches, and how it changes.</summary>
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

/// <summary>Shows the boosts that a player takes into a duel.</summary>
internal sealed class PowerupTestScript : Stagelet
{
    public required Profile Player { get; init; }
    public string[] Powerups { get; init; } = [];

    public void Show() => Node.Add(new PvPVersusProfileSet(Player, Powerups, isRanked: false, static () => null, static () => null));
}

/// <summary>Plays an expression of an avatar.</summary>
internal sealed class ExpressionTestScript : Stagelet
{
    public required AvatarControl AvatarControl { get; init; }
    public string Expression { get; set; } = ExpressionManager.DefaultExpressionType;

    public void TestExpression() => AvatarControl.ExpressionManager?.Play(Expression);
}

/// <summary>Tests that labels show the right text when it's set late, copied with its label, or overwritten in every frame.</summary>
internal sealed class TestLanguage : Stagelet
{
    /// <summary>Shows <see cref="Ike"/> after <see cref="Read"/> has been called.</summary>
    public required Label Text { get; init; }

    /// <summary>Always shows "go". A copy of the label, made at the start, keeps the original text.</summary>
    public required Label TmpText { get; init; }
    public required Stagemold Mold { get; init; }

    /// <summary>Any text that the tester wants to see.</summary>
    public string Ike { get; set; } = "";

    /// <summary>Adds another instance of the mold, and logs all boosts on the stage.</summary>
    public void Stagemold()
    {
        Mold.Instantiate(Node);
        Stage.Scenes.Roots.SelectMany(static root => root.AllBelow<BoostTouchable>(onlyActive: false)).Print();
    }

    public void Read() => Text.Phrase = CombinedText.Untranslated(Ike);

    protected override void Start()
    {
        var copy = new Label(TmpText.Style) { Phrase = TmpText.Phrase };
        TmpText.Node.Parent?.Add(new Stagenode(TmpText.Node.Name) { copy });
    }

    // Runs after Update, so that it overwrites what other components have set.
    protected override void LateUpdate() => TmpText.Phrase = CombinedText.Untranslated("go");
}

/// <summary>Plays a sound.</summary>
internal sealed class TestNoise : Stagelet
{
    public required Noise Noise { get; init; }

    public void Play() => Noise.Play();
}

/// <summary>Tests the stopwatch. The log must show a lap of nearly 0 seconds.</summary>
internal sealed class TestConfigurable : Stagelet
{
    /// <summary>Starts the stopwatch, and logs a lap at once.</summary>
    public void LoadPaths()
    {
        StopWatch.Start();
        StopWatch.Lap();
    }
}

/// <summary>Shows one prize in a line at the start, and several prizes when called.</summary>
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
