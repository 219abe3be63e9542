using Stagix;
using Varnolo.Art;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets;

/// <summary>
/// Buys something. If the player can't afford it, the price is coloured and the
/// button shakes when tapped. During a cool-down it shows a countdown instead.
/// </summary>
public sealed class PriceButton : PillButton
{
    private static readonly Clip Refusal = new(new ClipTrack(ClipProperty.Rotation, new(new(0, 0), new(.06f, 4), new(.15f, -4), new(.25f, 2), new(.34f, 0))));

    private static readonly Color TooDear = ColorScheme.Opponent.Top;

    private readonly Noise _refuse = new(UiSounds.Refuse, Noise.Slight);
    private readonly ClipPlayer _motion = new(Refusal);
    private readonly Countdown _wait = new();
    private readonly Stagenode _waitPlace;

    public PriceButton(Price price, Action? clicked = null, bool isMain = false) : base(isMain ? PillLook.Main : PillLook.Side)
    {
        Price = price;
        Clicked = clicked;
        _wait.Ended = Refresh;
        _waitPlace = new("Wait") { _wait };
    }

    public Price Price { get; set => Change(ref field, value); }

    /// <summary>What the player gets for the price, if nothing else says so.</summary>
    public CombinedText Purpose { get; init; } = CombinedText.Empty;

    /// <summary>Whether the player has enough. If not, the price turns coral, and a tap calls <see cref="Refused"/>.</summary>
    public bool IsAffordable { get; set => Change(ref field, value); } = true;

    /// <summary>Called when the player taps a price that they can't afford: a good moment to show where to get more.</summary>
    public Action? Refused { get; set; }

    private protected override bool IsCovered => _wait.IsCounting;

    /// <summary>Disables the button until the time is up.</summary>
    public void CoolDown(TimeSpan time) => CoolDown(Countdown.From(time));

    /// <param name="left">Queried in every frame.</param>
    public void CoolDown(Func<TimeSpan> left)
    {
        _wait.Left = left;
        if (IsOnNode) Refresh();
    }

    protected override void Build()
    {
        Node.Add(_motion);
        Node.Add(_waitPlace.Fill());
        base.Build();
    }

    private protected override void Press()
    {
        if (IsAffordable)
        {
            base.Press();
            return;
        }
        _refuse.Play();
        _motion.Play();
        Refused?.Invoke();
    }

    private protected override void Refresh()
    {
        base.Refresh();
        _waitPlace.Active = IsCovered;
        IconLabel.Prefix.Phrase = Purpose;
        IconLabel.Label.Phrase = Price.Text;
        IconLabel.Icon.Sprite = Price.Sign;
        if (IsInteractable && !IsAffordable) IconLabel.Label.Color = TooDear;
    }
}
