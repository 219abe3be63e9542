using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>Formats amounts as the player's language writes them, with grouped digits. Decimals are cut off, because players only see whole amounts.</summary>
internal static class Translate
{
    public static CombinedText Get(int amount) => CombinedText.Number(amount);

    public static CombinedText Get(float amount) => Get((int)amount);

    public static CombinedText Get(double amount) => Get((int)amount);
}

/// <summary>A text with its style.</summary>
internal sealed record Phrase(CombinedText Text, TextStyle Style);

/// <summary>Marks its node, so that other code can find it.</summary>
internal sealed class Tagged : Stagelet;
