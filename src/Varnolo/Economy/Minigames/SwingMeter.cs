using Varnolo.Core.Services;
using Varnolo.Online;

namespace Varnolo.Economy.Minigames;

/// <summary>A needle that swings back and forth across zones with multipliers. Its position ranges from 0 to 1.</summary>
public sealed class SwingMeter(MiniGameData gameData)
{
    private bool _goingRight = true;

    public float NeedlePosition { get; private set; }

    private float Speed { get; } = 1 / Math.Max(.1f, gameData.RvMiniGameConfig.NeedleSpeedSeconds);

    public void Reset(float position = 0, bool goingRight = true)
    {
        NeedlePosition = Math.Clamp(position, 0, 1);
        _goingRight = goingRight;
    }

    /// <summary>Moves the needle. Returns its new position and the multiplier there.</summary>
    public void UpdateMeter(float seconds, out float needlePosition, out float zoneValue)
    {
        var position = NeedlePosition + (_goingRight ? seconds : -seconds) * Speed;
        if (position >= 1) _goingRight = false;
        if (position <= 0) _goingRight = true;
        NeedlePosition = Math.Clamp(position, 0, 1);
        needlePosition = NeedlePosition;
        zoneValue = GetZoneValue(gameData.MultiplierZones, needlePosition, out _);
    }

    /// <summary>The multiplier at a position, or 1 outside all zones.</summary>
    public static float GetZoneValue(IReadOnlyList<MultiplierZone> zones, float position, out int index)
    {
        index = zones.TakeWhile(zone => position >= zone.ZoneStartValue).Count() - 1;
        if (index >= 0) return zones[index].Multiplier;
        Log.Error($"[RVMiniGame] Invalid zone index: {index} for position: {position}");
        return 1;
    }
}

/// <summary>Provides the meter's configuration and measures how long players look at it.</summary>
public sealed partial class SwingMeterService() : BaseService(autoInitialize: false)
{
    [Injected] private partial ISwingMeterMiniGameDataConfigProvider Config { get; }
    [Injected] private partial TimeService TimeService { get; }

    private DateTime _gameStartTime;

    /// <summary>Returns false if there is no meter, because it has no zones.</summary>
    public bool TryGetMiniGameData(out MiniGameData data)
    {
        data = Config.GetMiniGameConfig();
        return data.MultiplierZones.Count > 0;
    }

    /// <summary>Multiplies a level's gems.</summary>
    public static int Multiply(int gems, float multiplier) => (int)MathF.Round(gems * multiplier, MidpointRounding.ToEven);

    /// <summary>Starts to measure how long the player looks at the meter.</summary>
    public void LogGameStartTime() => _gameStartTime = TimeService.GetOffsetUtcDateTime();

    /// <summary>Returns how long the player has looked at the meter. The caller reports it.</summary>
    public TimeSpan LogGameEndTime() => TimeService.GetOffsetUtcDateTime() - _gameStartTime;

    protected override Task OnInitialize() => Config.Initialize();
}
