using System.Collections;
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results.Chests;

/// <summary>A chest to open, with its pictures and prizes.</summary>
internal sealed record ShownChest(ChestGraphics Graphics, ChestBackground Background, IReadOnlyList<PrizeFace> Prizes);

/// <summary>
/// Animates the opening of chests. Each chest appears, shakes, bursts open and reveals its cards one by one. A tap shows the next card or, after the last one,
/// the next chest. No card can be skipped.
/// </summary>
internal sealed class ChestShow : Stagelet, IBackTarget
{
    private const float PreviewSeconds = 1.15f, CashInSeconds = .8f, MinLastCardSeconds = .45f, LeaveSeconds = .45f;

    private static readonly Clip FadeIn = new(new ClipTrack(ClipProperty.Alpha, Curve.Between(0, 1, .22f)));

    /// <summary>The number of times that the hint pulses. After that, nothing moves, so that a waiting game doesn't use the processor.</summary>
    private const int PulseCount = 5;

    private const float DimAlpha = .55f, SecondsToFade = .7f;

    /// <summary>Fades the hint in and out. It stays bright after the last pulse.</summary>
    private static readonly Clip Pulse = new(new ClipTrack(
        ClipProperty.Alpha,
        new([.. Enumerable.Range(0, 2 * PulseCount + 2).Select(static i => new CurveKey(i * SecondsToFade, i % 2 == 0 ? DimAlpha : 1))])));

    private readonly ChestStage _chest = new();
    private readonly CardRow _cards = new();
    private readonly Curtain _curtain = new();
    private readonly ClipPlayer _fade = new(FadeIn), _pulse = new(Pulse);
    private readonly Stagenode _continueHint, _content;
    private Stageroutine? _show;
    private bool _isTapped;

    public ChestShow()
    {
        _chest.Cards.Add(_cards);
        _continueHint = Grid.At(
            "Go on", 140, 1796, 800, 64, new Label(Phrases.ChestGoOn, Typography.Bold(FontSize.Line)), new Group(), _pulse, PagePart.Around(1828));
        _content = new Stagenode("Content")
        {
            new Group(), _fade, _curtain,
            _chest.Build(),
            _continueHint,
        }.Fill();
    }

    public bool IsShowing { get; private set; }

    public Stagenode Build()
    {
        var node = new Stagenode("Chest show") { this, _content, Cover.Build(() => _isTapped = true) }.Fill();
        node.Active = false;
        return node;
    }

    /// <param name="source">The node from which the first chest appears, or null to let it fall from above.</param>
    /// <param name="emptied">Called when the last card of a chest has appeared.</param>
    /// <param name="ended">Called at the end, even if the animation is cut short.</param>
    public void Play(IReadOnlyList<ShownChest> chests, Stagenode? source, Action emptied, Action ended)
    {
        IsShowing = true;
        Node.Active = true;
        var show = StartRoutine(Show(chests, source, emptied));
        _show = show;
        if (show.IsDone) End();
        else show.Ended += _ => End();

        void End()
        {
            IsShowing = false;
            if (!IsDestroyed) Node.Active = false;
            ended();
        }
    }

    public void CutShort()
    {
        _cards.Clear();
        _show?.Stop();
    }

    /// <summary>Handles Escape like a tap. Returns false if no chest is shown.</summary>
    public bool GoBack()
    {
        _isTapped = IsShowing;
        return IsShowing;
    }

    private IEnumerator Show(IReadOnlyList<ShownChest> chests, Stagenode? source, Action emptied)
    {
        _continueHint.Active = false;
        _fade.Pose();
        _chest.Prepare(chests[0].Graphics);
        _curtain.Lower();
        // The curtain rises by itself when everything behind it has been painted.
        yield return Wait.Until(() => !_curtain.IsDown);
        _fade.Play();
        for (var i = 0; i < chests.Count; i++)
        {
            _isTapped = false;
            yield return Open(chests[i], i == 0 ? source : null);
            yield return ShowCards(chests[i].Prizes);
            emptied();
            _continueHint.Active = true;
            _pulse.Play(ended: _ => _chest.StopParticles());
            yield return WaitForTap();
            _continueHint.Active = false;
            yield return Leave();
        }
        _fade.Play(speed: -1);
        yield return Wait.Seconds(FadeIn.Duration);
    }

    private IEnumerator Open(ShownChest chest, Stagenode? source)
    {
        Vector2? from = source.IfAlive() is { } sourceNode ? _chest.Cards.ToLocal(sourceNode.WorldPosition) : null;
        _chest.Appear(chest.Graphics, chest.Background, from);
        var isPainted = PaintAhead(chest);
        yield return Pause(ChestMotions.LandSeconds);
        _chest.Rattle();
        yield return Pause(ChestMotions.ShakeSeconds);
        yield return Wait.Until(isPainted);
        _chest.BurstOpen();
        yield return Wait.Seconds(ChestMotions.BurstSeconds);
    }

    private IEnumerator ShowCards(IReadOnlyList<PrizeFace> prizes)
    {
        for (var i = 0; i < prizes.Count; i++)
        {
            var card = _cards.Add(prizes[i], prizes.Count);
            _chest.Splash();

            // Ignore taps while the card rises, since the player hasn't seen it yet.
            yield return Wait.Seconds(CardDisplay.RiseSeconds);
            _isTapped = false;
            if (prizes[i].CashedIn != null)
            {
                yield return Pause(CashInSeconds);
                card.TryCashIn();
                // A tap that has ended this pause doesn't end the next one, too.
                _isTapped = false;
                yield return Wait.Seconds(CardDisplay.TurnSeconds);
            }
            yield return i < prizes.Count - 1 ? Pause(PreviewSeconds) : Wait.Seconds(MinLastCardSeconds);
        }
    }

    private IEnumerator Leave()
    {
        _cards.Leave();
        _chest.Disappear();
        yield return Wait.Seconds(LeaveSeconds);
        _cards.Clear();
    }

    /// <summary>Starts to paint the art that the burst needs, so that it doesn't stutter. The returned function tells whether everything is painted.</summary>
    private Func<bool> PaintAhead(ShownChest chest)
    {
        var art = Curtain.PaintAhead([.. ChestStage.BuildArt(chest.Graphics, chest.Background), CardRow.BuildArt(chest.Prizes, Stage.View.Visible)]);
        Node.Add(art);
        return () => art.IsDestroyed;
    }

    /// <summary>Waits for a new tap. Earlier ones don't count.</summary>
    private IEnumerator WaitForTap()
    {
        _isTapped = false;
        yield return Wait.Until(() => _isTapped);
    }

    /// <summary>Waits for the given number of seconds, or until the player taps.</summary>
    private IEnumerator Pause(float seconds)
    {
        var end = Stage.Clock.Time + seconds;
        yield return Wait.Until(() => _isTapped || Stage.Clock.Time >= end);
    }
}
