namespace Varnolo.Ui.Toolkit.Values;

/// <summary>Calculates each level's value from the previous one: raises it to a power, multiplies it and adds a constant.</summary>
internal sealed class MathValueScaler : ValueScaler
{
    public float AdditivePerLevel { get; set; }
    public float MultiplierPerLevel { get; set; } = 1;
    public float ExponentPerLevel { get; set; } = 1;

    public static float ScaleTo(float level, float baseValue, float additive, float multiplier, float exponent) =>
        new MathValueScaler { BaseValue = baseValue, AdditivePerLevel = additive, MultiplierPerLevel = multiplier, ExponentPerLevel = exponent }.ScaleTo(level);

    public override float ScaleTo(float level)
    {
        var value = BaseValue;
        for (var reached = 0; reached < level; reached++)
        {
            var next = AdditivePerLevel + MathF.Pow(value, ExponentPerLevel) * MultiplierPerLevel;
            // The value can't change any more, however many levels are left.
            if (next == value || !float.IsFinite(next)) return next;
            value = next;
        }
        return value;
    }
}
