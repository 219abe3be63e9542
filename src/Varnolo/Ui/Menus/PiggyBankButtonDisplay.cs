/*
 * Shows the piggy bank's amount and full tag above the map, in step with PiggyBankManager. A
 * change in the manager leads through OnPiggyBankChanged to TryShowAccessPoint, which keeps
 * showing the old amount while a gain is pending. AbsorbJewels takes that gain and starts the
 * flight, whose arrivals raise the displayed amount to the new one. Both paths write through Show.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Tracking;
using Varnolo.Ui.Menus.Events;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus;

/// <summary>The piggy bank above the map: how much it contains, and whether it is full.</summary>
public sealed partial class PiggyBankButtonDisplay : AccessPointBase
{
    private readonly ClipPlayer _bump = new(Motions.Bump);
    private readonly Label _amount = new(Typography.Plain with { Size = 36 }) { Fit = TextFit.Shrink };
    private readonly Stagenode _full = new Tag(Phrases.PiggyFull).In(Rect.Around(0, AccessPointSign.TextTop - 24, 132, 52));
    private readonly Flight _flight = new(GemArt.Gem) { Size = 56 };
    private readonly Stagenode _pig = new("Pig", Rect.Around(0, AccessPointSign.PictureY, 112, 112));
    private readonly AccessPointButton _button = new() { PopupMenu = PopupMenu.PiggyBank };

    [Injected] private partial PiggyBankManager PiggyBankManager { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }

    public PiggyBankButtonDisplay()
    {
        _pig.Add(new Picture(PiggyArt.Pig) { CatchesInput = true });
        _pig.Add(_bump);
        var node = new Stagenode("Piggy bank", Rect.Around(default, AccessPointsView.Size));
        node.Add(this);
        node.Add(_button);
        node.Add(_pig);
        node.Add(new Stagenode("Amount", Rect.Around(0, AccessPointSign.TextTop - 23, 112, 46)) { new Picture(SlabArt.Groove), _amount });
        node.Add(_full);
        node.Add(new Stagenode("Flight") { _flight });
    }

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        _button.APButtonAction += _ => TrackingManager.LogPiggyBankOpen("piggy_bank_button");
        PiggyBankManager.Changed += OnPiggyBankChanged;
        // The manager's event holds a reference to this display, so it would go on calling it
        // without this removal.
        Own(new Subscription(() => PiggyBankManager.Changed -= OnPiggyBankChanged));
    }

    /// <summary>Shows the piggy bank while it is for sale. Gems that are about to fly into it aren't counted yet.</summary>
    public override void TryShowAccessPoint()
    {
        Node.Active = PiggyBankManager.IsForSale;
        // During a flight the gain is already forgotten, so going on would show the full new
        // amount before the gems arrive.
        if (_flight.IsFlying) return;
        if (PiggyBankManager.Gain is { } gain) Show(gain.From, gain.WasFull);
        else Show(PiggyBankManager.CurrentAmount, PiggyBankManager.IsFull);
    }

    /// <summary>Animates the gems from the last levels flying into the bank. They have already been credited.</summary>
    /// <param name="source">Where the gems come from, in world coordinates.</param>
    public void AbsorbJewels(Vector2 source)
    {
        // A gain that arrives while the node is off stays pending, so a later call can still
        // animate it.
        if (PiggyBankManager.Gain is not { } gain || !Node.IsSwitchedOn()) return;
        // Forgotten before the flight, so a second call can't animate the same gems again.
        // ShowArrival works with the local gain.
        PiggyBankManager.ForgetGain();
        _flight.Fly(gain.Gained, source, () => _pig.WorldPosition, ShowArrival, hasRoom: !gain.WasFull);

        void ShowArrival(float arrivedShare)
        {
            var isFilledNow = arrivedShare >= 1 && gain.To >= PiggyBankManager.MaxAmount;
            // From 10 to 15 gems, a share of 0.5 gives 12.5, shown as 12. A bank that becomes full
            // gets its tag only at share 1.
            Show((int)float.Lerp(gain.From, gain.To, arrivedShare), isFull: gain.WasFull || isFilledNow);
            _bump.Play();
        }
    }

    internal void Show(int amount, bool isFull)
    {
        _amount.Phrase = Numbers.Write(amount);
        _full.Active = isFull;
    }

    private void OnPiggyBankChanged()
    {
        // This comes first because it switches the node on or off, which decides whether the bump
        // plays.
        TryShowAccessPoint();
        if (Node.IsSwitchedOn()) _bump.Play();
    }
}
