using Stagix;
using Varnolo.Art;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets;

/// <summary>
/// A button with a price, or with gems that the player gets. If they can't afford the price, it
/// turns coral and a tap shakes the button. During a cool-down, a countdown replaces the button.
/// </summary>
public sealed class PriceButton : PillButton
{
    private static readonly Clip Refusal = new(
        new ClipTrack(ClipProperty.Rotation, new Curve(new(0, 0), new(.06f, 4), new(.15f, -4), new(.25f, 2), new(.34f, 0))));

    private static readonly Color UnaffordableColor = ColorScheme.Opponent.Top;

    private readonly Noise _refuseSound = new(UiSounds.Refuse, Noise.SlightVariation);
    private readonly ClipPlayer _motion = new(Refusal);
    private readonly Countdown _countdown = new();
    private readonly Stagenode _countdownNode;

    public PriceButton(Price price, Action? clicked = null, bool isMain = false) : base(isMain ? PillLook.Main : PillLook.Side)
    {
        Price = price;
        Clicked = clicked;
        _countdown.Ended = Refresh;
        _countdownNode = new("Wait") { _countdown };
    }

    public Price Price { get; set => Change(ref field, value); }

    /// <summary>The text before the price, if the screen doesn't show elsewhere what a tap does.</summary>
    public CombinedText Purpose { get; init; } = CombinedText.Empty;

    /// <summary>Whether an advert comes first. Shown by a film before the purpose.</summary>
    public bool HasAdvert { get; set => Change(ref field, value); }

    /// <summary>Whether the player can afford the price. If not, it turns coral, and a tap calls <see cref="Refused"/>.</summary>
    public bool IsAffordable { get; set => Change(ref field, value); } = true;

    /// <summary>Called when the player taps a price that they can't afford, for example to show where they can get more gems.</summary>
    public Action? Refused { get; set; }

    private protected override bool IsCovered => _countdown.IsCounting;

    /// <summary>Disables the button until the time is up.</summary>
    public void CoolDown(TimeSpan time) => CoolDown(Countdown.From(time));

    /// <param name="getTimeLeft">Called every frame.</param>
    public void CoolDown(Func<TimeSpan> getTimeLeft)
    {
        _countdown.TimeLeft = getTimeLeft;
        if (IsOnNode) Refresh();
    }

    protected override void Build()
    {
        Node.Add(_motion);
        Node.Add(_countdownNode.Fill());
        base.Build();
    }

    private protected override void Press()
    {
        if (IsAffordable)
        {
            base.Press();
            return;
        }
        _refuseSound.Play();
        _motion.Play();
        Refused?.Invoke();
    }

    private protected override void Refresh()
    {
        base.Refresh();
        _countdownNode.Active = IsCovered;
        IconLabel.PrefixIcon.Sprite = HasAdvert ? MenuIcons.Film : null;
        IconLabel.Prefix.Phrase = Purpose;
        IconLabel.Label.Phrase = Price.Text;
        IconLabel.Icon.Sprite = Price.Icon;
        if (IsInteractable && !IsAffordable) IconLabel.Label.Color = UnaffordableColor;
    }
}
