using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>Amounts as the player writes them, with his groups of digits and without decimals.</summary>
public static class Translate
{
    public static string Get(int amount) => amount.ToString("N0", PlayerCulture.Current);

    public static string Get(float amount) => Get((int)amount);

    public static string Get(double amount) => Get((int)amount);
}

/// <summary>A text and how it is written.</summary>
public sealed record Phrase(string Text, TextStyle Style);

/// <summary>Marks a node.</summary>
public sealed class Tagged : Stagelet;
