using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets;

/// <summary>Progress towards a goal, such as a number of stars, with the prize at the end. The bar glows while it fills.</summary>
public sealed class ProgressBar(int goal, int value = 0, Sprite? prize = null) : Widget
{
    private const float LongestFill = .8f, Edge = 6;

    private readonly Noise _step = new(UiSounds.Count), _reached = new(UiSounds.Reached);
    private readonly ClipPlayer _bump = new(Motions.Bump);
    private readonly Label _text = new() { Fit = TextFit.Shrink };
    private readonly Stagenode _bar = new("Bar"), _glow = new("Glow");
    private float _shown = value, _from, _passed = 1, _seconds = 1;
    private int _value = value;
    private Action? _ended;

    public ColorScheme ColorScheme { get; init; } = ColorScheme.Sun;

    /// <summary>Changes at once; <see cref="FillTo"/> animates the change.</summary>
    public int Value
    {
        get => _value;
        set
        {
            _value = value;
            _shown = value;
            _passed = _seconds;
            Refresh();
        }
    }

    public int Goal { get; set => Change(ref field, value); } = goal;

    /// <summary>Shown instead of value and goal, for example "COLLECT".</summary>
    public CombinedText? Text { get; set => Change(ref field, value); }

    public bool IsFull => _value >= Goal;

    public override Vector2 PreferredSize => new(PopupFrame.ContentWidth, 72);

    /// <summary>Fills the bar and calls back when that is done. The prize bounces when the goal is reached.</summary>
    public void FillTo(int value, Action? ended = null)
    {
        _from = _shown;
        _value = value;
        _passed = 0;
        _ended = ended;
        _seconds = Math.Clamp(Math.Abs(Share(value) - Share(_from)) * 1.6f, .2f, LongestFill);
    }

    protected override void Build()
    {
        var size = Node.Size;
        var room = prize == null ? 0 : Node.Size.Y * .5f;
        var groove = new Stagenode("Groove", Rect.Around(-room / 2, 0, size.X - room, size.Y * .78f)) { new Picture(SlabArt.Groove) };
        _bar.Add(new Picture(SlabArt.Slab(ColorScheme, SlabArt.Pill, 0)) { WholeWidth = groove.Size.X - 2 * Edge });
        _glow.Add(new Picture(HaloArt.Glow) { Color = (Color)ColorScheme.Top with { A = .9f } });
        groove.Add(_bar);
        groove.Add(_glow);
        groove.Add(new Stagenode("Text") { _text }.Fill(12));
        groove.Add(new RtlLayout());
        Node.Add(groove);
        Node.Add(new RtlLayout());
        if (prize != null)
            Node.Add(new Stagenode("Prize", Rect.Around(size.X / 2 - size.Y * .55f, 0, size.Y * 1.35f, size.Y * 1.35f)) { new Picture(prize), _bump });
        _text.Style = ColorScheme.Frame.TextStyle(size.Y * .5f);
        Refresh();
    }

    protected override void OnDisable() => Arrive();

    protected override void Update()
    {
        if (_passed >= _seconds) return;
        _passed += Stage.Clock.UnscaledDelta;
        if (_passed >= _seconds)
        {
            if (IsFull && _from < Goal)
            {
                _reached.Play();
                if (prize != null) _bump.Play();
            }
            Arrive();
            return;
        }
        var before = (int)_shown;
        _shown = float.Lerp(_from, _value, Curve.EaseInOut.Evaluate(_passed / _seconds));
        if ((int)_shown != before)
        {
            _step.Pitch = Notes.ClimbTo(Share(_shown));
            _step.Play();
        }
        Refresh();
    }

    private void Arrive()
    {
        _shown = _value;
        _passed = _seconds;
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
        var share = Share(_shown);
        var height = groove.Size.Y - 2 * Edge;
        var width = height + (size.X - 2 * Edge - height) * share;
        _bar.Active = share > 0;
        _bar.Size = new(width, height);
        _bar.Position = new(Edge + (width - size.X) / 2, 0);
        _glow.Active = _passed < _seconds;
        _glow.Size = new(height * 2.6f);
        _glow.Position = new(Edge + width - size.X / 2 - height / 2, 0);
        _text.Phrase = Text ?? Phrases.NumberOf((int)_shown, Goal);
    }

    private void Change<T>(ref T field, T value)
    {
        field = value;
        Refresh();
    }
}
