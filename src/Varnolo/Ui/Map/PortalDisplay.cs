/*
 * Draws the portal at the end of the map and the popup behind it. The saved progress alone decides
 * whether the portal is open: GetStatus reads it afresh on each call, and both the tap handler and
 * UpdateDisplay rely on it, so no separate flag can go stale. A tap on an open portal spins the
 * vortex and calls OpenPortal from the shared references, which SagaMenu connects to the popup's
 * Display.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Boards.Effects;
using Varnolo.Ui.Toolkit.Buttons;
using Varnolo.Ui.Toolkit.Pages;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Map;

/// <summary>The portal behind the last level. It opens when that level is won.</summary>
internal sealed class PortalDisplay(NodeReferences references) : Stagelet, ButtonAnimatable.StatusProvider
{
    private const float Side = 236;

    private static readonly Clip Turn = new(new ClipTrack(ClipProperty.Rotation, Curve.Between(0, -540, 6, Curve.EaseOut)));
    private static readonly Color ClosedColor = new(.36f, .32f, .52f);

    private readonly Picture _light = new(HaloArt.Glow) { Color = (Color)Palette.Lilac with { A = .7f } }, _vortex = new(EffectArt.Vortex);
    private readonly ClipPlayer _turning = new(Turn);

    public Stagenode Build() => new("Portal", Rect.Around(0, 0, Side, Side))
    {
        this, new Button(OnTapPortal),
        new Stagenode("Light", Rect.Around(0, 0, 2 * Side, 2 * Side)) { _light },
        new Stagenode("Ring") { new Picture(SlabArt.Slab(ColorScheme.Lilac, SlabArt.Pill, 12)) }.Fill(),
        new Stagenode("Depth") { new Picture(SlabArt.Groove) }.Fill(22),
        new Stagenode("Vortex") { _vortex, _turning }.Fill(30),
    };

    /// <summary>
    /// MaxPlayerProgress is the level to win next, so it must exceed MaxLevel. If MaxLevel were
    /// 100, a progress of 100 would mean that level 100 is still unwon, and 101 would open the
    /// portal.
    /// </summary>
    public ButtonAnimatable.Status GetStatus() =>
        references.Progress.MaxPlayerProgress > MapPositions.MaxLevel ? ButtonAnimatable.Status.Normal : ButtonAnimatable.Status.Disabled;

    public void OnTapPortal()
    {
        // Checked here as well, so that a tap on the closed portal gives the reason instead of
        // opening the popup.
        if (GetStatus() == ButtonAnimatable.Status.Disabled)
        {
            references.Explain(Phrases.MapWinFirst(MapPositions.MaxLevel));
            return;
        }
        _turning.Play();
        references.OpenPortal();
    }

    /// <summary>Lights up the portal if the player has won all levels.</summary>
    public void UpdateDisplay()
    {
        var isOpen = GetStatus() == ButtonAnimatable.Status.Normal;
        _light.Enabled = isOpen;
        _vortex.Color = isOpen ? Palette.Player : ClosedColor;
        if (isOpen) _turning.Play();
    }
}

/// <summary>Congratulates the player on winning all levels, and says that there will be more.</summary>
internal sealed class LevelsComingSoonPopupDisplay : PopupDisplay
{
    private readonly ParticleSystem _confetti = EffectMolds.BuildConfetti();

    public Stagenode Build()
    {
        var popup = this.Bind(new PopupFrame(Phrases.MapPortal)
        {
            Body = [new Paragraph(Phrases.MapPortalText(MapPositions.MaxLevel))], Main = new MainButton(Phrases.ButtonOk, Close),
        });
        popup.Add(EffectMolds.PlaceConfetti(_confetti));
        return popup;
    }

    protected override void OnDisplay() => _confetti.Play();

    /// <summary>
    /// Removes particles still in flight, so that they don't reappear when the popup is next
    /// displayed.
    /// </summary>
    protected override void OnClose() => _confetti.Clear();
}
