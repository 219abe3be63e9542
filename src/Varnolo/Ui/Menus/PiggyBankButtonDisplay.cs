using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus;

/// <summary>The piggy bank at the side of the map: what is in it, and whether there is room for more.</summary>
public sealed class PiggyBankButtonDisplay : AccessPointBase
{
    private readonly ClipPlayer _bump = new(Motions.Bump);
    private readonly Label _amount = new("", Words.Plain) { Fit = TextFit.Shrink };
    private readonly Stagenode _full = new Tag("FULL").In(Rect.Around(0, -66, 128, 56));
    private PiggyBankManager _bank = null!;

    private PiggyBankButtonDisplay() { }

    public static PiggyBankButtonDisplay Build()
    {
        var display = new PiggyBankButtonDisplay();
        _ = new Stagenode("Piggy bank", Rect.Around(0, 0, 160, 176))
        {
            display,
            new AccessPointButton { PopupMenu = PopupMenu.PiggyBank },
            new Stagenode("Pig", Rect.Around(0, 12, 144, 144)) { new Picture(PiggyArt.Pig) { CatchesInput = true }, display._bump },
            new Stagenode("Amount", Rect.Around(0, -66, 120, 48)) { new Picture(SlabArt.Groove), display._amount },
            display._full,
        };
        return display;
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _bank);
        _bank.Changed += Grow;
        Own(new Subscription(() => _bank.Changed -= Grow));
    }

    public override void TryShowAccessPoint()
    {
        Node.Active = _bank.IsActive;
        Show(_bank.CurrentAmount, _bank.IsFull);
    }

    internal void Show(int amount, bool isFull)
    {
        _amount.Text = Numbers.Write(amount);
        _full.Active = isFull;
    }

    private void Grow()
    {
        TryShowAccessPoint();
        if (Node.IsSwitchedOn()) _bump.Play();
    }
}
