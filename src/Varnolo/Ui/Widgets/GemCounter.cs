/*
 * Animates a gem picture and its amount from the number on display to a new total. Show sets the
 * range and duration and places both parts, then Update advances the number with the stage clock,
 * and Clear hides the line. A positive _duration marks a count in progress.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets;

/// <summary>Counts up the gems that the player has won, with a sound at each step.</summary>
internal sealed class GemCounter : Widget
{
    private const float SecondsPerGem = .06f, MaxCountSeconds = .6f, GemSize = 112, Gap = 20, AmountWidth = 240;

    private readonly Noise _countSound = new(UiSounds.Count), _rewardSound = new(UiSounds.Reward);
    private readonly ClipPlayer _popIn = new(Motions.Pop), _bump = new(Motions.Bump);
    private readonly Label _amount = new(Typography.Bold(FontSize.Action)) { Align = TextAlign.Left };
    private readonly Stagenode _line = new("Line");
    private readonly Stagenode _gemNode = new("Gem", Rect.Around(0, 0, GemSize, GemSize));
    private readonly Stagenode _amountNode = new("Amount", Rect.Around(0, 0, AmountWidth, GemSize));
    private int _from, _gems, _shownGems;
    private float _elapsed, _duration;

    public override Vector2 PreferredSize => new(680, 120);

    public void Clear()
    {
        _line.Active = false;
        _duration = 0;
    }

    /// <summary>Counts from the number shown to the new one.</summary>
    public void Show(int gems)
    {
        if (gems <= 0) return;
        // After Clear the line is inactive, so the count starts from 0 and the line pops in again.
        _from = _line.Active ? _shownGems : 0;
        _line.Active = true;
        _gems = gems;
        _elapsed = 0;
        // Five more gems take .3 seconds; from ten on, the time stays at .6 and the steps get
        // larger.
        _duration = Math.Min(MaxCountSeconds, (gems - _from) * SecondsPerGem);
        // Centre the line for the final number.
        Write(gems);
        var width = GemSize + Gap + _amount.PreferredSize.X;
        _gemNode.AnchoredPosition = new((GemSize - width) / 2, 0);
        // The label is left-aligned in a wider node, so this puts the node's left edge, not its
        // centre, one gap after the gem.
        _amountNode.AnchoredPosition = new(GemSize + Gap + (AmountWidth - width) / 2, 0);
        // Measuring also changed _shownGems, which Update compares with, so the starting number
        // must be restored.
        Write(_from);
        if (_from == 0) _popIn.Play();
        _rewardSound.Play();
    }

    protected override void Build()
    {
        _line.Add(_popIn);
        _gemNode.Add(new Picture(GemArt.Gem));
        _gemNode.Add(_bump);
        _amountNode.Add(_amount);
        _line.Add(_gemNode);
        _line.Add(_amountNode);
        Node.Add(_line.Fill());
    }

    protected override void Update()
    {
        if (_duration <= 0) return;
        _elapsed += Stage.Clock.Delta;
        var progress = Math.Min(1, _elapsed / _duration);
        // The cast drops fractions, and progress ends at exactly 1, so the last number is _gems.
        var number = _from + (int)((_gems - _from) * progress);
        if (number != _shownGems)
        {
            Write(number);
            _countSound.Pitch = Notes.ClimbTo((float)number / _gems);
            _countSound.Play();
        }
        if (_elapsed < _duration) return;
        _duration = 0;
        _bump.Play();
    }

    private void Write(int number)
    {
        _shownGems = number;
        _amount.Phrase = Phrases.NumberPlus(number);
    }
}
