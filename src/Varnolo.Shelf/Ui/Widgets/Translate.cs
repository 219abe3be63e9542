using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>Amounts as the player writes them, with his groups of digits and without decimals.</summary>
internal static class Translate
{
    public static CombinedText Get(int amount) => CombinedText.Number(amount);

    public static CombinedText Get(float amount) => Get((int)amount);

    public static CombinedText Get(double amount) => Get((int)amount);
}

/// <summary>A text and how it is written.</summary>
internal sealed record Phrase(CombinedText Text, TextStyle Style);

/// <summary>Marks a node.</summary>
internal sealed class Tagged : Stagelet;
