using Stagix;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results.Stars;

/// <summary>Shows a value and its total, each in its own label.</summary>
internal sealed class RatioDisplay(Label valueText, Label totalText) : Stagelet
{
    public void DisplayRatio(int value, int total)
    {
        valueText.Phrase = Numbers.Write(value);
        totalText.Phrase = Numbers.Write(total);
    }
}
