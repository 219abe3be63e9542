using Stagix;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus;

/// <summary>How much of one currency the player has.</summary>
/// <param name="currencyID">The ID in the wallet.</param>
internal sealed class CurrencyDisplay(string currencyID, Sprite sign)
{
    public string CurrencyID => currencyID;

    public Counter Counter { get; } = new(sign);

    /// <summary>Shows the value immediately. <see cref="UpdateCurrencyValue"/> counts up or down to it instead.</summary>
    public void Init(long value) => Counter.Number = value;

    public void UpdateCurrencyValue(int newAmount) => Counter.CountTo(newAmount);
}
