namespace Varnolo.Match.Engine;

/// <summary>How fast stones move, in scene units and seconds, with one multiplier for all speeds and one for all durations.</summary>
public sealed class StoneSpeedConfig
{
    public float BaseSowSpeed { get; set; } = 3;
    public float SpawnSpeed { get; set; } = 3;
    public float DespawnSpeed { get; set; } = 8;
    public float BoostMoveSpeedMin { get; set; } = 5;
    public float BoostMoveSpeedMax { get; set; } = 7;
    public float BoostSpeedVariance { get; set; } = .1f;
    public float CaptureToCenterSpeed { get; set; } = 5;
    public float CaptureWaitDuration { get; set; } = .5f;
    public float CaptureToStoreSpeed { get; set; } = 8;
    public float CaptureScaleUpFactor { get; set; } = 1.5f;
    public float QuickRemovalSpeed { get; set; } = 20;
    public float ArcMoveSpeed { get; set; } = 3;
    public float BounceDuration { get; set; } = .5f;
    public float DestroyDuration { get; set; } = .45f;
    public float DestroyMaxStartDelay { get; set; } = .5f;
    public float StoneLaunchDelay { get; set; } = .05f;
    public float GlobalSpeedMultiplier { get; set; } = 1;
    public float GlobalDurationMultiplier { get; set; } = 1;

    /// <summary>The speeds in matches that don't set their own. The clock of duels relies on them.</summary>
    public static StoneSpeedConfig Standard { get; } = new() { GlobalSpeedMultiplier = 2.5f, GlobalDurationMultiplier = .6f };

    /// <summary>The basis for matches that set their own speeds. Unlike in <see cref="Standard"/>, all multipliers are 1.</summary>
    public static StoneSpeedConfig CreateDefault() => new();

    public float GetEffectiveSpeed(float speed) => GlobalSpeedMultiplier * speed;
    public float GetEffectiveDuration(float duration) => GlobalDurationMultiplier * duration;

    public float GetEffectiveSowSpeed() => GetEffectiveSpeed(BaseSowSpeed);
    public float GetEffectiveSpawnSpeed() => GetEffectiveSpeed(SpawnSpeed);
    public float GetEffectiveDespawnSpeed() => GetEffectiveSpeed(DespawnSpeed);
    public float GetEffectiveCaptureToCenterSpeed() => GetEffectiveSpeed(CaptureToCenterSpeed);
    public float GetEffectiveCaptureToStoreSpeed() => GetEffectiveSpeed(CaptureToStoreSpeed);
    public float GetEffectiveQuickRemovalSpeed() => GetEffectiveSpeed(QuickRemovalSpeed);
    public float GetEffectiveArcMoveSpeed() => GetEffectiveSpeed(ArcMoveSpeed);
    public float GetEffectiveCaptureWaitDuration() => GetEffectiveDuration(CaptureWaitDuration);
    public float GetEffectiveBounceDuration() => GetEffectiveDuration(BounceDuration);
    public float GetEffectiveDestroyDuration() => GetEffectiveDuration(DestroyDuration);
    public float GetEffectiveStoneLaunchDelay() => GetEffectiveDuration(StoneLaunchDelay);

    /// <summary>A random speed for each stone that a boost moves, so that they don't all move in step.</summary>
    public float GetRandomBoostSpeed()
    {
        var speed = Random.Cosmetic(BoostMoveSpeedMin, BoostMoveSpeedMax);
        return GetEffectiveSpeed(speed * (1 + Random.Cosmetic(-BoostSpeedVariance, BoostSpeedVariance)));
    }
}
