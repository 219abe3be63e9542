using System.Numerics;
using Stagix;
using Varnolo.Economy.Spends;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <summary>Several ways to pay for the same item, one below the other.</summary>
/// <param name="initiated">Called with the index of the option that the player has chosen.</param>
internal sealed class InGameSpendOptionSetDisplay(IReadOnlyList<InGameSpend> options, IInGameSpendService spends, Action<int> initiated) : Widget
{
    private const float Gap = 24;

    private readonly PriceButton[] _buttons = [.. options.Select((_, index) => new PriceButton(Price.Free, () => initiated(index)))];

    public override Vector2 PreferredSize
    {
        get
        {
            var button = _buttons[0].PreferredSize;
            return new Vector2(button.X, _buttons.Length * (button.Y + Gap) - Gap);
        }
    }

    protected override void Build()
    {
        Node.Add(new VerticalGroup { Spacing = Gap });
        foreach (var button in _buttons) Node.Add((Stagenode)button);
        Refresh(null);
        spends.OnAdSpendUpdate += Refresh;
        Own(new Subscription(() => spends.OnAdSpendUpdate -= Refresh));
    }

    /// <summary>Updates the buttons after an advert, because the player must wait for the next one.</summary>
    private void Refresh(InGameSpend? changed)
    {
        for (var i = 0; i < _buttons.Length; i++)
        {
            var isAffected = changed == null || options[i].AdTracker == changed.AdTracker;
            if (isAffected) _buttons[i].Display(options[i], spends);
        }
    }
}
