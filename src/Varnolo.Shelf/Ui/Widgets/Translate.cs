namespace Varnolo.Ui.Widgets;

/// <summary>Formats amounts as is usual in the player's language.</summary>
internal static class Translate
{
    public static CombinedText Get(int amount) => CombinedText.Number(amount);

    // Players only see whole amounts, so decimals are cut off.

    public static CombinedText Get(float amount) => Get((int)amount);

    public static CombinedText Get(double amount) => Get((int)amount);
}
