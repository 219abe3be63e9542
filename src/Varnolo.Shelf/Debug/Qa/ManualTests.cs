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

// Each component tests one part of the game by hand. Add it to a node beside the part that it tests, start the game, press Q, tick "List" and call its methods.

/// <summary>Shows an effect a second after the start, and again a second after each call.</summary>
internal sealed class EffectTestScript : Stagelet, ITestComponent
{
    public required Effect Effect { get; init; }

    public IEnumerable<ProbexMethod> Methods => [new("Play Effect", PlayEffect)];

    public void PlayEffect() => Timer.Run(() => Effect.Show(), 1);

    protected override void Start() => PlayEffect();
}

/// <summary>Moves a node from one place to another.</summary>
internal sealed class MoverTestScript : Stagelet, ITestComponent
{
    public required Mover Mover { get; init; }
    public required Stagenode Source { get; init; }
    public required Stagenode Target { get; init; }

    public IEnumerable<ProbexMethod> Methods => [new("Move", Move)];

    public void Move()
    {
        Mover.SetOrigin(Source, TransformStateAffect.Full);
        Mover.MoveTo(Target);
    }
}

/// <summary>Shows a rank in online matches, and how it changes.</summary>
internal sealed class DuelRankTest : Stagelet, ITestComponent
{
    public required DuelRankManager Ranks { get; init; }
    public required DuelRankDisplay DuelRankDisplay { get; init; }
    public RankChangeDisplay? RankChangeDisplay { get; init; }

    public IEnumerable<ProbexMethod> Methods => [new("Show Rank", ShowRank), new("Change rank", ShowRankChange)];

    public void ShowRank(int rank)
    {
        DuelRankDisplay.Display(Ranks.DuelRankList, rank);
        RankChangeDisplay?.Display(rank);
    }

    public void ShowRankChange(int from, int by) => RankChangeDisplay?.ChangeRank(from, by, coins: 0);
}

/// <summary>Shows the boosts that a player takes into a duel.</summary>
internal sealed class PowerupTestScript : Stagelet, ITestComponent
{
    public required Profile Player { get; init; }
    public string[] Powerups { get; init; } = [];

    public IEnumerable<ProbexMethod> Methods => [new("Show", Show)];

    public void Show() => Node.Add(new PvPVersusProfileSet(Player, Powerups, isRanked: false, static () => null, static () => null));
}

/// <summary>Plays an expression of an avatar.</summary>
internal sealed class ExpressionTestScript : Stagelet, ITestComponent
{
    public required AvatarControl AvatarControl { get; init; }
    public string Expression { get; set; } = ExpressionManager.DefaultExpressionType;

    public IEnumerable<ProbexMethod> Methods => [new("Test Expression", TestExpression)];

    public void TestExpression() => AvatarControl.ExpressionManager?.Play(Expression);
}

/// <summary>Tests labels whose text is set late, copied with its label, or overwritten in every frame. Also creates nodes while the game runs.</summary>
internal sealed class TestLanguage : Stagelet, ITestComponent
{
    /// <summary>The label that shows <see cref="Ike"/> after a call of <see cref="Read"/>.</summary>
    public required Label Text { get; init; }

    /// <summary>Any text, to be entered by the tester.</summary>
    public string Ike { get; set; } = "";

    /// <summary>Always shows "go". A copy of the label, made at the start, keeps the original text.</summary>
    public required Label TmpText { get; init; }

    public required Stagemold Mold { get; init; }

    public IEnumerable<ProbexMethod> Methods => [new("Stagemold", Stagemold), new("Read", Read)];

    /// <summary>Creates a node from the <see cref="Mold"/>. Then logs all boosts on the stage, which must include those of the new node.</summary>
    public void Stagemold()
    {
        Mold.Instantiate(Node);
        Stage.Scenes.Roots.SelectMany(static root => root.AllBelow<BoostTouchable>(onlyActive: false)).Print();
    }

    /// <summary>Shows the tester's text.</summary>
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
internal sealed class TestNoise : Stagelet, ITestComponent
{
    public required Noise Noise { get; init; }

    public IEnumerable<ProbexMethod> Methods => [new("Play", Play)];

    public void Play() => Noise.Play();
}

/// <summary>Tests the stopwatch: the log must show almost 0 seconds.</summary>
internal sealed class TestConfigurable : Stagelet, ITestComponent
{
    public IEnumerable<ProbexMethod> Methods => [new("Load Paths", LoadPaths)];

    public void LoadPaths()
    {
        StopWatch.Start();
        StopWatch.Lap();
    }
}

/// <summary>Shows one prize in a line at the start, and several prizes when called.</summary>
internal sealed class PrizeDisplayTest : Stagelet, ITestComponent
{
    public required PrizeDisplayManager PrizeDisplayManager { get; init; }
    public required Prize Prize { get; init; }
    public List<Prize> Prizes { get; init; } = [];

    public IEnumerable<ProbexMethod> Methods => [new("Show Prize", ShowPrize)];

    public void ShowPrize()
    {
        PrizeDisplayManager.Clear();
        PrizeDisplayManager.DisplayPrizes(Prizes);
    }

    protected override void Start() => Node.Add(new LinePrizeDisplayer(Prize));
}
