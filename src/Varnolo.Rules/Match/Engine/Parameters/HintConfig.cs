namespace Varnolo.Match.Engine;

/// <summary>How many best-move hints a match shows at most, and the delay before each one in seconds.</summary>
public sealed class HintConfig
{
    public int Frequency { get; set; } = 100;
    public float Delay { get; set; } = 5;

    public static HintConfig CreateDefault() => new();
}
