namespace Stagix;

/// <summary>The building blocks of sounds: waves of a given pitch, and envelopes that raise and lower their volume.</summary>
public static class Wave
{
    public static float Sine(float time, float pitch) => MathF.Sin(time * pitch * MathF.Tau);

    /// <summary>Returns noise with one value for each step. The values are the same every time.</summary>
    public static float Noise(int step)
    {
        // The constants are those of a PCG hash, which turns similar numbers into entirely different ones.
        var state = (uint)step * 747796405u + 2891336453u;
        var mixed = (state >> (int)((state >> 28) + 4) ^ state) * 277803737u;
        var hash = mixed >> 22 ^ mixed;
        return hash / (float)uint.MaxValue * 2 - 1;
    }

    /// <summary>A sine that glides from one pitch to another and stays there.</summary>
    public static float Glide(float time, float from, float to, float seconds)
    {
        // The number of waves so far, while the pitch changes and afterwards.
        var glideTime = Math.Min(time, seconds);
        var turns = from * glideTime + (to - from) * glideTime * glideTime / (2 * seconds) + to * Math.Max(0, time - seconds);
        return MathF.Sin(turns * MathF.Tau);
    }

    /// <summary>An envelope for struck sounds. It starts at full volume and is halved every <paramref name="half"/> seconds.</summary>
    public static float Ring(float time, float half) => time < 0 ? 0 : MathF.Pow(2, -time / half);

    /// <summary>An envelope that rises smoothly to full volume within the given time, and then stays there.</summary>
    public static float Rise(float time, float seconds)
    {
        var progress = Math.Clamp(time / seconds, 0, 1);
        return progress * progress * (3 - 2 * progress);
    }

    /// <summary>An envelope that rises and falls within the given time.</summary>
    public static float Swell(float time, float seconds) =>
        time <= 0 || time >= seconds ? 0 : MathF.Sin(time / seconds * MathF.PI);

    /// <summary>Raises a pitch by a number of semitones.</summary>
    public static float Up(float pitch, float semitones) => pitch * MathF.Pow(2, semitones / 12);
}
