using Stagix;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results.Stars;

/// <summary>How many there are of how many.</summary>
public sealed class RatioDisplay(Label valueText, Label totalText) : Stagelet
{
    public void DisplayRatio(int value, int total) => (valueText.Says, totalText.Says) = (Numbers.Write(value), Numbers.Write(total));
}
