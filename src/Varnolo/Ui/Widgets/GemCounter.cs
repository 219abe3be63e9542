using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets;

/// <summary>The gems that the player has won, counted up with a note for each.</summary>
internal sealed class GemCounter : Widget
{
    private const float SecondsAGem = .06f, LongestCount = .6f, Side = 112, Gap = 20, Room = 240;

    private readonly Noise _step = new(UiSounds.Count), _reward = new(UiSounds.Reward);
    private readonly ClipPlayer _arrival = new(Motions.Pop), _bump = new(Motions.Bump);
    private readonly Label _amount = new(Typography.Bold(Typography.Action)) { Align = TextAlign.Left };
    private readonly Stagenode _line = new("Line"), _gem = new("Gem", Rect.Around(0, 0, Side, Side)), _place = new("Amount", Rect.Around(0, 0, Room, Side));
    private int _gems, _shown;
    private float _passed, _seconds;

    public override Vector2 PreferredSize => new(680, 120);

    public void Clear()
    {
        _line.Active = false;
        _seconds = 0;
    }

    /// <summary>Counts from the number shown to the new one.</summary>
    public void Show(int gems)
    {
        var from = _line.Active ? _shown : 0;
        if (gems <= 0) return;
        _line.Active = true;
        _gems = gems;
        _passed = 0;
        _seconds = Math.Min(LongestCount, (gems - from) * SecondsAGem);
        // Centre the line for the final number.
        Write(gems);
        var width = Side + Gap + _amount.PreferredSize.X;
        _gem.AnchoredPosition = new((Side - width) / 2, 0);
        _place.AnchoredPosition = new(Side + Gap + (Room - width) / 2, 0);
        Write(from);
        if (from == 0) _arrival.Play();
        _reward.Play();
    }

    protected override void Build()
    {
        _line.Add(_arrival);
        _gem.Add(new Picture(GemArt.Gem));
        _gem.Add(_bump);
        _place.Add(_amount);
        _line.Add(_gem);
        _line.Add(_place);
        Node.Add(_line.Fill());
    }

    protected override void Update()
    {
        if (_seconds <= 0) return;
        _passed += Stage.Clock.Delta;
        var number = _passed >= _seconds ? _gems : Math.Max(_shown, (int)(_gems * _passed / _seconds));
        if (number != _shown)
        {
            Write(number);
            _step.Pitch = Notes.ClimbTo((float)number / _gems);
            _step.Play();
        }
        if (_passed < _seconds) return;
        _seconds = 0;
        _bump.Play();
    }

    private void Write(int number)
    {
        _shown = number;
        _amount.Phrase = Phrases.NumberPlus(number);
    }
}
