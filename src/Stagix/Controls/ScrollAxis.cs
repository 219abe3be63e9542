namespace Stagix;

/// <summary>Moves scrolled content along one axis. The content slides freely between its ends, and a spring pulls it back if it moves beyond them.</summary>
internal static class ScrollAxis
{
    /// <summary>How fast the spring pulls content back to its end.</summary>
    private const float Stiffness = 15;

    // Below this speed and distance from its end, the content stops.
    private const float RestSpeed = 8;
    private const float RestDistance = .5f;

    /// <summary>How far content moves beyond its end at first, relative to the pull.</summary>
    private const float Elasticity = .55f;

    /// <summary>Advances the movement by one frame. The result doesn't depend on the frame rate, so a slow frame doesn't make the content jump.</summary>
    /// <param name="low">The lower end of the range in which the content slides freely.</param>
    /// <param name="high">The upper end of that range.</param>
    /// <param name="slide">The fraction of its speed that sliding content keeps after a second.</param>
    public static (float Position, float Speed) Advance(float position, float speed, float low, float high, float slide, float seconds)
    {
        var end = Math.Clamp(position, low, high);
        if (position == end)
        {
            speed *= MathF.Pow(slide, seconds);
            return Math.Abs(speed) < RestSpeed ? (position, 0) : (position + speed * seconds, speed);
        }

        // A critically damped spring: it returns as fast as possible without swinging.
        var overshoot = position - end;
        var drift = speed + Stiffness * overshoot;
        var decay = MathF.Exp(-Stiffness * seconds);
        speed = (speed - Stiffness * drift * seconds) * decay;
        overshoot = (overshoot + drift * seconds) * decay;
        var isAtRest = Math.Abs(overshoot) < RestDistance && Math.Abs(speed) < RestSpeed;
        return isAtRest ? (end, 0) : (end + overshoot, speed);
    }

    /// <summary>Returns how far content moves beyond its end when pulled. The resistance grows, so the content never leaves the view.</summary>
    public static float Stretch(float pull, float view)
    {
        if (pull == 0 || view <= 0) return 0;
        return Math.Sign(pull) * view * (1 - 1 / (Math.Abs(pull) * Elasticity / view + 1));
    }

    /// <summary>The inverse of <see cref="Stretch"/>: the pull that moves content this far.</summary>
    public static float Unstretch(float distance, float view)
    {
        if (distance == 0 || view <= 0) return 0;
        var share = Math.Min(Math.Abs(distance) / view, .99f);
        return Math.Sign(distance) * view / Elasticity * (1 / (1 - share) - 1);
    }
}
