namespace Varnolo.Debug.Essentials;

/// <summary>The standard easing functions, from 0 to 1.</summary>
internal static class Easing
{
    /// <summary>The order must not change, because the numeric values are stored.</summary>
    public enum Preset
    {
        Step, Linear, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuint, OutQuint, InOutQuint, InQuart, OutQuart, InOutQuart, InExpo, OutExpo,
        InOutExpo,
    }

    public static float PowerEaseIn(float t, float power) => MathF.Pow(t, power);

    public static float PowerEaseOut(float t, float power) => 1 - MathF.Abs(MathF.Pow(t - 1, power));

    public static float PowerEaseInOut(float t, float power) => t < .5f ? PowerEaseIn(2 * t, power) / 2 : .5f + PowerEaseOut(2 * t - 1, power) / 2;

    public static float InExpo(float t) => t == 0 ? 0 : MathF.Pow(2, 10 * (t - 1));

    public static float OutExpo(float t) => t == 1 ? 1 : 1 - MathF.Pow(2, -10 * t);

    public static float InOutExpo(float t) => t switch
    {
        <= 0 => 0,
        >= 1 => 1,
        < .5f => InExpo(2 * t) / 2,
        _ => .5f + OutExpo(2 * t - 1) / 2,
    };

    /// <summary>Returns the function for a preset, or null if the preset is invalid.</summary>
    public static Func<float, float>? GetFunction(Preset preset) => preset switch
    {
        Preset.Step => static t => t < .5f ? 0 : 1,
        Preset.Linear => static t => t,
        Preset.InQuad => static t => PowerEaseIn(t, 2),
        Preset.OutQuad => static t => PowerEaseOut(t, 2),
        Preset.InOutQuad => static t => PowerEaseInOut(t, 2),
        Preset.InCubic => static t => PowerEaseIn(t, 3),
        Preset.OutCubic => static t => PowerEaseOut(t, 3),
        Preset.InOutCubic => static t => PowerEaseInOut(t, 3),
        Preset.InQuart => static t => PowerEaseIn(t, 4),
        Preset.OutQuart => static t => PowerEaseOut(t, 4),
        Preset.InOutQuart => static t => PowerEaseInOut(t, 4),
        Preset.InQuint => static t => PowerEaseIn(t, 5),
        Preset.OutQuint => static t => PowerEaseOut(t, 5),
        Preset.InOutQuint => static t => PowerEaseInOut(t, 5),
        Preset.InExpo => InExpo,
        Preset.OutExpo => OutExpo,
        Preset.InOutExpo => InOutExpo,
        _ => null,
    };
}
