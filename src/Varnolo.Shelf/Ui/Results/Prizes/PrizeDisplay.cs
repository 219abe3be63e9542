using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Players.Prizes;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results.Prizes;

/// <summary>A prize in a row, with its picture and its amount, which counts up when the prize appears.</summary>
public sealed class PrizeDisplay(Prize prize) : Widget
{
    private readonly ClipPlayer _arrival = new(Motions.Pop);
    private readonly Label _amount = new(Typography.Plain) { Fit = TextFit.Shrink };
    private readonly Stagenode _face = new("Face") { Active = false };

    /// <summary>How long the amount has been counting up. It stays at <see cref="CountTime"/> when it has finished.</summary>
    private float _countingSeconds = CountTime;

    public const float CountTime = .5f;

    public Prize Prize { get; private set; } = prize;

    public bool IsShown => _face.Active;

    public override Vector2 PreferredSize => new(200, 208);

    /// <summary>How long the animation of <see cref="DisplayAnimated"/> takes, in seconds.</summary>
    public float GetAnimatedTime() => Math.Max(CountTime, Motions.Pop.Duration);

    /// <summary>Shows another prize of the same kind.</summary>
    public void SetPrizeToDisplay(Prize prize)
    {
        Prize = prize;
        if (IsShown) JustDisplay();
    }

    /// <summary>Shows the prize without an animation.</summary>
    public void JustDisplay()
    {
        _face.Active = true;
        _countingSeconds = CountTime;
        _amount.Phrase = PrizeFace.Of(Prize).Reward.Amount;
    }

    public void DisplayAnimated()
    {
        JustDisplay();
        _arrival.Play();
        if (Prize.PrizeType == Prize.Type.Currency) _countingSeconds = 0;
    }

    protected override void Build()
    {
        _face.Add(_arrival);
        _face.Add(new Stagenode("Picture", Rect.Around(0, 28, 120, 120)) { new Picture(PrizeFace.Of(Prize).Reward.Picture) });
        _face.Add(new Stagenode("Amount", Rect.Around(0, -64, Node.Size.X - 16, 56)) { _amount });
        Node.Add(new Picture(SlabArt.Socket));
        Node.Add(_face.Fill());
    }

    protected override void Update()
    {
        if (_countingSeconds >= CountTime) return;
        _countingSeconds += Stage.Clock.Delta;
        var amount = Prize.CurrencyAmount.IntValue;
        var hasFinished = _countingSeconds >= CountTime;
        _amount.Phrase = Phrases.NumberPlus(hasFinished ? amount : (int)(amount * _countingSeconds / CountTime));
    }
}
