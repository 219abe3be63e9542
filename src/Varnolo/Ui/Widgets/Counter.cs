using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets;

/// <summary>How much of something the player has. Changes count up or down. A plus button leads to where there is more.</summary>
public sealed class Counter : Widget
{
    private const float LongestCount = .7f, SecondsAStep = .05f;

    private readonly Noise _step = new(UiSounds.Count);
    private readonly ClipPlayer _bump = new(Motions.Bump);
    private readonly Label _amount = new(Typography.Plain) { Fit = TextFit.Shrink }, _mark = new(Typography.Bold(Typography.Line));
    private readonly Stagenode _thing, _amountPlace, _morePlace;
    private readonly RoundButton _more = new(IconArt.Plus);
    private float _passed, _seconds;
    private long _from, _shown;

    public Counter(Sprite thing, long number = 0)
    {
        _thing = new("Thing") { new Picture(thing), _bump, new Stagenode("Mark") { _mark }.Fill() };
        _amountPlace = new("Amount") { _amount };
        _morePlace = new("More") { _more };
        Number = number;
    }

    /// <summary>Changes at once; <see cref="CountTo"/> animates the change.</summary>
    public long Number
    {
        get;
        set
        {
            field = value;
            _seconds = 0;
            Show(value);
        }
    }

    /// <summary>Shown instead of the number until that changes, for example "FULL" or "8/15".</summary>
    public CombinedText Text { get => _amount.Phrase as CombinedText ?? CombinedText.Empty; set => (_amount.Phrase, _seconds) = (value, 0); }

    /// <summary>A text on the picture itself, for when <see cref="Text"/> replaces the number.</summary>
    public CombinedText Mark { set => _mark.Phrase = value; }

    /// <summary>Called when the player taps the plus. Without it there is no plus.</summary>
    public Action? More
    {
        get => _more.Clicked;
        set
        {
            _more.Clicked = value;
            if (IsOnNode) Arrange();
        }
    }

    /// <summary>The node with the picture, to which newly won things fly.</summary>
    public Stagenode Thing => _thing;

    public override Vector2 PreferredSize => new(317, 72);

    public void CountTo(long number)
    {
        _from = _shown;
        _passed = 0;
        Number = number;
        if (!IsRunning || number == _from) return;
        Show(_from);
        _seconds = Math.Min(LongestCount, Math.Abs(number - _from) * SecondsAStep);
    }

    protected override void Build()
    {
        var half = Node.Size / 2;
        Node.Add(new Picture(SlabArt.Slab(ColorScheme.Frame, SlabArt.Pill, 6)));
        Place(_thing, 40 - half.X, 88);
        Node.Add(_thing);
        Node.Add(_amountPlace);
        _morePlace.Size = new(56);
        _morePlace.Position = new(half.X - 36, -2);
        Node.Add(_morePlace);
        Arrange();

        static void Place(Stagenode node, float x, float side)
        {
            node.Size = new(side);
            node.Position = new(x, 0);
        }
    }

    private void Arrange()
    {
        var right = More == null ? 24 : 72;
        _morePlace.Active = More != null;
        _amountPlace.Size = new(Node.Size.X - 88 - right, Node.Size.Y);
        _amountPlace.Position = new((88 - right) / 2f, 0);
    }

    protected override void OnDisable()
    {
        if (_seconds > 0) Number = Number;
    }

    protected override void Update()
    {
        if (_seconds <= 0) return;
        var steps = (int)(_passed / SecondsAStep);
        _passed += Stage.Clock.UnscaledDelta;
        if (_passed >= _seconds)
        {
            Number = Number;
            _bump.Play();
            return;
        }
        if ((int)(_passed / SecondsAStep) == steps) return;
        var share = Curve.EaseOut.Evaluate(_passed / _seconds);
        Show(_from + (long)((Number - _from) * share));
        _step.Pitch = Notes.ClimbTo(share);
        _step.Play();
    }

    private void Show(long number)
    {
        _shown = number;
        _amount.Phrase = Numbers.Write(number);
    }
}
