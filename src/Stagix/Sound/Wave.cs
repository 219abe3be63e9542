namespace Stagix;

/// <summary>What sounds are made of: waves at a pitch, and envelopes that let them come and go.</summary>
public static class Wave
{
    public static float Sine(float time, float pitch) => MathF.Sin(time * pitch * MathF.Tau);

    /// <summary>Noise that is the same in every rendering: a value for each step.</summary>
    public static float Noise(int step)
    {
        var x = (uint)step * 747796405u + 2891336453u;
        x = (x >> (int)((x >> 28) + 4) ^ x) * 277803737u;
        return (x >> 22 ^ x) / (float)uint.MaxValue * 2 - 1;
    }

    /// <summary>A sine that glides from one pitch to another and stays there.</summary>
    public static float Glide(float time, float from, float to, float seconds)
    {
        var way = Math.Min(time, seconds);
        var turns = from * way + (to - from) * way * way / (2 * seconds) + to * Math.Max(0, time - seconds);
        return MathF.Sin(turns * MathF.Tau);
    }

    /// <summary>Struck and let ring: loud at once, then half as loud after every <paramref name="half"/> seconds.</summary>
    public static float Ring(float time, float half) => time < 0 ? 0 : MathF.Pow(2, -time / half);

    /// <summary>Comes in smoothly within the given time and stays.</summary>
    public static float Rise(float time, float seconds)
    {
        var way = Math.Clamp(time / seconds, 0, 1);
        return way * way * (3 - 2 * way);
    }

    /// <summary>Swells up and ebbs away within the given time.</summary>
    public static float Swell(float time, float seconds) =>
        time <= 0 || time >= seconds ? 0 : MathF.Sin(time / seconds * MathF.PI);

    /// <summary>The pitch that lies so many semitones above another.</summary>
    public static float Up(float pitch, float semitones) => pitch * MathF.Pow(2, semitones / 12);
}
