using Stagix;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Ui.Toolkit.Effects;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <summary>Shows the amount of a boost in an offer, in the boost's colour.</summary>
internal sealed class PowerupMultiWareDisplay : Stagelet
{
    public required Picture PowerupIcon { get; init; }
    public required Label PowerupAmount { get; init; }

    /// <summary>The node to tint in the boost's colour, with everything below it. If null, this component's own node is used.</summary>
    public Stagenode? ColorProfileParent { get; init; }

    public Powerup? Powerup { get; private set; }

    public void Display(MultiWare multiWare)
    {
        Powerup = multiWare.Ware?.GetContent<Powerup>();
        PowerupIcon.Sprite = Powerup?.Image;
        PowerupAmount.Phrase = Numbers.Times(multiWare.Amount);
        if (Powerup != null) ColorProfileAssign.AssignAllComponents(ColorProfileParent ?? Node, Powerup.Color);
    }
}
