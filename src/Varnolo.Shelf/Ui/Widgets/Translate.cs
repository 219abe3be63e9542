using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>Formats amounts for the player's language, with grouped digits and no decimals.</summary>
internal static class Translate
{
    public static CombinedText Get(int amount) => CombinedText.Number(amount);

    public static CombinedText Get(float amount) => Get((int)amount);

    public static CombinedText Get(double amount) => Get((int)amount);
}

/// <summary>A text with its style.</summary>
internal sealed record Phrase(CombinedText Text, TextStyle Style);

internal sealed class Tagged : Stagelet;
