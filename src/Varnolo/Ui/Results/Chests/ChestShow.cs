using System.Collections;
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results.Chests;

/// <summary>A chest and its cards, as they are shown.</summary>
internal sealed record ShownChest(ChestGraphics Graphics, ChestBackground Background, IReadOnlyList<PrizeFace> Prizes);

/// <summary>
/// Opens chests in front of the player: each one appears, shakes, bursts open and reveals its cards one
/// by one. A tap goes on to the next card and, after the last one, to the next chest. No card is skipped.
/// </summary>
internal sealed class ChestShow : Stagelet, IBackTarget
{
    private const float PreviewSeconds = 1.15f, CashInSeconds = .8f, ShortestLook = .45f, LeaveSeconds = .45f;

    private static readonly Clip Dusk = new(new ClipTrack(ClipProperty.Alpha, Curve.Between(0, 1, .22f)));
    /// <summary>After this many pulses everything comes to rest, so that a waiting game doesn't use the processor.</summary>
    private const int Breaths = 5;

    private static readonly Clip Breath = new(new ClipTrack(
        ClipProperty.Alpha,
        new([
            new(0, .55f),
            .. Enumerable.Range(0, 2 * Breaths).Select(static i => new CurveKey(.7f * (i + 1), i % 2 == 0 ? 1 : .55f)),
            new(1.4f * Breaths + .7f, 1),
        ])));

    private readonly ChestStage _chest = new();
    private readonly Curtain _curtain = new();
    private readonly ClipPlayer _dusk = new(Dusk), _breath = new(Breath);
    private readonly Stagenode _goOn, _content;
    private Stageroutine? _show;
    private bool _isTapped;

    public ChestShow()
    {
        _goOn = Grid.At("Go on", 140, 1796, 800, 64, new Label(Phrases.ChestGoOn, Typography.Bold(Typography.Line)), new Group(), _breath);
        _content = new Stagenode("Content")
        {
            new Group(), _dusk, _curtain,
            _chest.Build(),
            _goOn,
        }.Fill();
    }

    public bool IsShowing { get; private set; }

    public Stagenode Build()
    {
        var node = new Stagenode("Chest show") { this, _content, Cover.Build(() => _isTapped = true) }.Fill();
        node.Active = false;
        return node;
    }

    /// <param name="source">Where the first chest is now.</param>
    /// <param name="emptied">Called when the last card of a chest has appeared.</param>
    /// <param name="ended">Always called, even if the show is cut short.</param>
    public void Play(IReadOnlyList<ShownChest> chests, Stagenode? source, Action emptied, Action ended)
    {
        Node.Active = IsShowing = true;
        var show = _show = StartRoutine(Show(chests, source, emptied));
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
        foreach (var card in _chest.Cards.Children.ToArray()) card.DestroyNow();
        _show?.Stop();
    }

    /// <summary>Escape does the same as a tap.</summary>
    public bool GoBack() => _isTapped = IsShowing;

    private IEnumerator Show(IReadOnlyList<ShownChest> chests, Stagenode? source, Action emptied)
    {
        _goOn.Active = false;
        _dusk.Pose();
        _chest.Prepare(chests[0].Graphics);
        _curtain.Lower();
        yield return Wait.Until(() => !_curtain.IsDown);
        _dusk.Play();
        for (var i = 0; i < chests.Count; i++)
        {
            _isTapped = false;
            yield return Open(chests[i], i == 0 ? source : null);
            yield return ShowCards(chests[i].Prizes);
            emptied();
            _goOn.Active = true;
            _breath.Play(ended: _ => _chest.Rest());
            yield return Wait.Until(() => _isTapped);
            _goOn.Active = false;
            yield return Leave();
        }
        _dusk.Play(speed: -1);
        yield return Wait.Seconds(Dusk.Duration);
    }

    private IEnumerator Open(ShownChest chest, Stagenode? source)
    {
        Vector2? from = source.IfAlive() is { } place ? _chest.Cards.ToLocal(place.WorldPosition) : null;
        _chest.Come(chest.Graphics, chest.Background, from);
        var ahead = PaintAhead(chest);
        yield return Pause(ChestStage.LandSeconds);
        _chest.Rattle();
        yield return Pause(ChestStage.ShakeSeconds);
        yield return Wait.Until(() => ahead.IsDestroyed);
        _chest.BurstOpen();
        _isTapped = false;
        yield return Wait.Seconds(ChestStage.BurstSeconds);
    }

    private IEnumerator ShowCards(IReadOnlyList<PrizeFace> prizes)
    {
        CardDisplay? shown = null;
        for (var i = 0; i < prizes.Count; i++)
        {
            shown?.StepAside(i - 1);
            var card = new CardDisplay(prizes[i]);
            _chest.Cards.Add(card.Build());
            card.Rise();
            _chest.Splash();
            shown = card;

            // Ignore taps while the card rises, since the player hasn't seen it yet.
            yield return Wait.Seconds(CardDisplay.RiseSeconds);
            _isTapped = false;
            if (prizes[i].CashedIn != null)
            {
                yield return Pause(CashInSeconds);
                card.TryCashIn();
                _isTapped = false;
                yield return Wait.Seconds(CardDisplay.TurnSeconds);
            }
            yield return i < prizes.Count - 1 ? Pause(PreviewSeconds) : Wait.Seconds(ShortestLook);
        }
        _isTapped = false;
    }

    private IEnumerator Leave()
    {
        var cards = _chest.Cards.Children.ToArray();
        for (var i = 0; i < cards.Length; i++) cards[i].Get<CardDisplay>()!.Leave(.04f * (cards.Length - 1 - i));
        _chest.Go();
        yield return Wait.Seconds(LeaveSeconds);
        foreach (var card in cards) card.DestroyNow();
    }

    /// <summary>Paints the art ahead, so that the burst doesn't stutter. The returned node is destroyed when all is painted.</summary>
    private Stagenode PaintAhead(ShownChest chest)
    {
        var art = Curtain.PaintAhead([.. ChestStage.BuildArt(chest.Graphics, chest.Background), .. chest.Prizes.Select(CardDisplay.BuildFace)]);
        Node.Add(art);
        return art;
    }

    /// <summary>Waits for some seconds, or until the player taps.</summary>
    private IEnumerator Pause(float seconds)
    {
        var end = Stage.Clock.Time + seconds;
        yield return Wait.Until(() => _isTapped || Stage.Clock.Time >= end);
    }
}
