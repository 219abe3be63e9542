namespace Varnolo.Match.Engine;

/// <summary>The maximum number of best-move hints in a match, and the delay before each one in seconds.</summary>
public sealed class HintConfig
{
    public int Frequency { get; set; } = 100;
    public float Delay { get; set; } = 5;

    public static HintConfig CreateDefault() => new();
}
