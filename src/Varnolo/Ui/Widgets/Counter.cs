using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets;

/// <summary>Shows how many gems, lives or stars the player has, and counts up or down when that changes. A plus button for getting more is optional.</summary>
public sealed class Counter : Widget
{
    private const float MaxCountSeconds = .7f, SecondsPerStep = .05f, PictureSize = 88;

    private readonly Noise _countSound = new(UiSounds.Count);
    private readonly ClipPlayer _bump = new(Motions.Bump);
    private readonly Label _amount = new(Typography.Plain) { Fit = TextFit.Shrink }, _mark = new(Typography.Bold(FontSize.Line));
    private readonly Stagenode _pictureNode, _amountNode, _moreNode;
    private readonly RoundButton _moreButton = new(IconArt.Plus);
    private float _elapsed, _duration;
    private long _from, _shownNumber;

    public Counter(Sprite picture, long number = 0)
    {
        _pictureNode = new("Thing") { new Picture(picture), _bump, new Stagenode("Mark") { _mark }.Fill() };
        _amountNode = new("Amount") { _amount };
        _moreNode = new("More") { _moreButton };
        Number = number;
    }

    /// <summary>The number shown. Setting it takes effect immediately; <see cref="CountTo"/> animates the change.</summary>
    public long Number
    {
        get;
        set
        {
            field = value;
            FinishCounting();
        }
    }

    /// <summary>The text to show until the number changes, for example "FULL" or "8/15".</summary>
    public CombinedText Text
    {
        get => _amount.Phrase as CombinedText ?? CombinedText.Empty;
        set
        {
            _amount.Phrase = value;
            _duration = 0;
        }
    }

    /// <summary>A text on the picture itself, for when <see cref="Text"/> replaces the number.</summary>
    public CombinedText Mark { set => _mark.Phrase = value; }

    /// <summary>Called when the player taps the plus button. If null, there is no button.</summary>
    public Action? More
    {
        get => _moreButton.Clicked;
        set
        {
            _moreButton.Clicked = value;
            if (IsOnNode) Arrange();
        }
    }

    /// <summary>The node with the picture, to which newly won items fly.</summary>
    public Stagenode PictureNode => _pictureNode;

    public override Vector2 PreferredSize => new(317, 72);

    public void CountTo(long number)
    {
        _from = _shownNumber;
        _elapsed = 0;
        Number = number;
        if (!IsRunning || number == _from) return;

        // Go back to the old number, and count from there.
        Show(_from);
        _duration = Math.Min(MaxCountSeconds, Math.Abs(number - _from) * SecondsPerStep);
    }

    protected override void Build()
    {
        var half = Node.Size / 2;
        Node.Add(new Picture(SlabArt.Slab(ColorScheme.Frame, SlabArt.Pill, depth: 6)));
        _pictureNode.Size = new(PictureSize);
        _pictureNode.Position = new(40 - half.X, 0);
        Node.Add(_pictureNode);
        Node.Add(_amountNode);
        _moreNode.Size = new(56);
        _moreNode.Position = new(half.X - 36, -2);
        Node.Add(_moreNode);
        Arrange();
    }

    private void Arrange()
    {
        var rightMargin = More == null ? 24 : 72;
        _moreNode.Active = More != null;
        _amountNode.Size = new(Node.Size.X - PictureSize - rightMargin, Node.Size.Y);
        _amountNode.Position = new((PictureSize - rightMargin) / 2f, 0);
    }

    protected override void OnDisable()
    {
        if (_duration > 0) FinishCounting();
    }

    protected override void Update()
    {
        if (_duration <= 0) return;
        var previousStep = (int)(_elapsed / SecondsPerStep);
        _elapsed += Stage.Clock.UnscaledDelta;
        if (_elapsed >= _duration)
        {
            FinishCounting();
            _bump.Play();
            return;
        }
        var step = (int)(_elapsed / SecondsPerStep);
        if (step == previousStep) return;
        var progress = Curve.EaseOut.Evaluate(_elapsed / _duration);
        Show(_from + (long)((Number - _from) * progress));
        _countSound.Pitch = Notes.ClimbTo(progress);
        _countSound.Play();
    }

    private void FinishCounting()
    {
        _duration = 0;
        Show(Number);
    }

    private void Show(long number)
    {
        _shownNumber = number;
        _amount.Phrase = Numbers.Write(number);
    }
}
