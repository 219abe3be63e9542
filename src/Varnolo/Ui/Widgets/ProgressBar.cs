using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets;

/// <summary>Progress towards a goal, such as a number of stars, with the prize at the end. The bar glows while it fills.</summary>
public sealed class ProgressBar(int goal, int value = 0, Sprite? prize = null) : Widget
{
    private const float MaxFillSeconds = .8f, Edge = 6;

    private readonly Noise _countSound = new(UiSounds.Count), _reachedSound = new(UiSounds.Reached);
    private readonly ClipPlayer _bump = new(Motions.Bump);
    private readonly Label _text = new() { Fit = TextFit.Shrink };
    private readonly Stagenode _bar = new("Bar"), _glow = new("Glow");
    private float _shownValue = value, _from, _elapsed = 1, _duration = 1;
    private int _value = value;
    private Action? _ended;

    public ColorScheme ColorScheme { get; init; } = ColorScheme.Sun;

    /// <summary>The value shown. Setting it takes effect immediately; <see cref="FillTo"/> animates the change.</summary>
    public int Value
    {
        get => _value;
        set
        {
            _value = value;
            _shownValue = value;
            _elapsed = _duration;
            Refresh();
        }
    }

    public int Goal { get; set => Change(ref field, value); } = goal;

    /// <summary>Shown instead of value and goal, for example "COLLECT".</summary>
    public CombinedText? Text { get; set => Change(ref field, value); }

    /// <summary>Whether the bar fills from the left in right-to-left languages, too.</summary>
    public bool IsNeverMirrored { get; init; }

    /// <summary>The space on either side of the text.</summary>
    public float TextMargin { get; init; } = 12;

    public bool IsFull => _value >= Goal;

    public override Vector2 PreferredSize => new(PopupFrame.ContentWidth, 72);

    /// <summary>Animates the bar to a new value, then calls <paramref name="ended"/>. The prize bounces when the goal is reached.</summary>
    public void FillTo(int value, Action? ended = null)
    {
        _from = _shownValue;
        _value = value;
        _elapsed = 0;
        _ended = ended;
        // The further the bar moves, the longer it takes.
        _duration = Math.Clamp(Math.Abs(Share(value) - Share(_from)) * 1.6f, .2f, MaxFillSeconds);
    }

    protected override void Build()
    {
        var (width, height) = (Node.Size.X, Node.Size.Y);
        // The prize is higher than the bar, and covers its right end.
        var prizeSide = height * 1.35f;
        var prizeX = width / 2 - height * .55f;
        var spaceBesideGroove = prize == null ? 0 : height * .5f;
        var groovePlace = Rect.Around(-spaceBesideGroove / 2, 0, width - spaceBesideGroove, height * .78f);

        _bar.Add(new Picture(SlabArt.Slab(ColorScheme, SlabArt.Pill, depth: 0)) { WholeWidth = groovePlace.Width - 2 * Edge });
        _glow.Add(new Picture(HaloArt.Glow) { Color = (Color)ColorScheme.Top with { A = .9f } });
        _text.Style = ColorScheme.Frame.TextStyle(height * .5f);
        var text = new Stagenode("Text") { _text }.Fill();
        text.SizeDelta = new(-2 * TextMargin, -24);
        var groove = new Stagenode("Groove", groovePlace) { new Picture(SlabArt.Groove), _bar, _glow, text };
        Node.Add(groove);
        if (!IsNeverMirrored)
        {
            groove.Add(new RtlLayout());
            Node.Add(new RtlLayout());
        }
        if (prize != null) Node.Add(new Stagenode("Prize", Rect.Around(prizeX, 0, prizeSide, prizeSide)) { new Picture(prize), _bump });
        Refresh();
    }

    protected override void OnDisable() => Arrive();

    protected override void Update()
    {
        if (_elapsed >= _duration) return;
        _elapsed += Stage.Clock.UnscaledDelta;
        if (_elapsed >= _duration)
        {
            if (IsFull && _from < Goal)
            {
                _reachedSound.Play();
                if (prize != null) _bump.Play();
            }
            Arrive();
            return;
        }
        var previousNumber = (int)_shownValue;
        _shownValue = float.Lerp(_from, _value, Curve.EaseInOut.Evaluate(_elapsed / _duration));
        if ((int)_shownValue != previousNumber)
        {
            _countSound.Pitch = Notes.ClimbTo(Share(_shownValue));
            _countSound.Play();
        }
        Refresh();
    }

    private void Arrive()
    {
        _shownValue = _value;
        _elapsed = _duration;
        Refresh();
        var ended = _ended;
        _ended = null;
        ended?.Invoke();
    }

    // A goal of 0 counts as reached.
    private float Share(float value) => Goal <= 0 ? 1 : Math.Clamp(value / Goal, 0, 1);

    private void Refresh()
    {
        if (_bar.Parent is not { } groove) return;
        var size = groove.Size;
        var share = Share(_shownValue);
        var height = groove.Size.Y - 2 * Edge;
        // Even the shortest bar is as wide as it is high, because its ends are round.
        var width = height + (size.X - 2 * Edge - height) * share;
        _bar.Active = share > 0;
        _bar.Size = new(width, height);
        _bar.Position = new(Edge + (width - size.X) / 2, 0);
        _glow.Active = _elapsed < _duration;
        _glow.Size = new(height * 2.6f);
        _glow.Position = new(Edge + width - size.X / 2 - height / 2, 0);
        _text.Phrase = Text ?? Phrases.NumberOf((int)_shownValue, Goal);
    }

    private void Change<T>(ref T field, T value)
    {
        field = value;
        Refresh();
    }
}
