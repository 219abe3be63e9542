using Varnolo.Core.Utilities;
using Varnolo.Debug.Overlay;
using Varnolo.Players;
using Varnolo.Players.SaveGame;

namespace Bench.Flows;

/// <summary>
/// Compares the lives, and the minutes of infinite lives, that the player was granted with those that have arrived. More lives can arrive than were granted,
/// because they also refill by themselves.
/// </summary>
sealed class LifeAccount
{
    /// <summary>How many minutes of infinite lives may be missing, because the clock runs while they are granted.</summary>
    private const double Tolerance = .1;

    private Lives _lives = null!;
    private SagaLives _lastLives = new();
    private int _grantedLives, _arrivedLives, _grantedMinutes;
    private double _arrivedMinutes;

    /// <summary>Starts tracking a game that has just started.</summary>
    public void Open()
    {
        _lives = GameServices.Find<Lives>()!;
        // Quitting during a level cost a life. Add it back, because it could hide one that arrived in the meantime.
        if (_lastLives.ReservedLives > 0) _arrivedLives++;
    }

    public void Grant(int lives) => _grantedLives += lives;

    public void GrantInfinite(int minutes) => _grantedMinutes += minutes;

    /// <summary>Counts what has arrived since the last frame.</summary>
    public void Update()
    {
        var lives = new SagaLives();
        lives.Deserialize(_lives.SagaLives!.Serialize());
        _arrivedLives += Math.Max(0, lives.CurrentLives - _lastLives.CurrentLives);
        var infiniteLivesStart = Math.Max(_lastLives.InfiniteLivesEnd, GameClock.UtcNow.Ticks);
        _arrivedMinutes += TimeSpan.FromTicks(Math.Max(0, lives.InfiniteLivesEnd - infiniteLivesStart)).TotalMinutes;
        _lastLives = lives;
    }

    public IEnumerable<string> FindDifferences()
    {
        if (_grantedLives > _arrivedLives) yield return $"{_grantedLives} lives were granted, but only {_arrivedLives} have arrived";
        if (_grantedMinutes > _arrivedMinutes + Tolerance)
            yield return $"{_grantedMinutes} minutes of infinite lives were granted, but only {_arrivedMinutes} have arrived";
    }

    /// <summary>Starts counting from zero again. Otherwise, lives that have refilled by themselves would hide missing ones later.</summary>
    public void Reset()
    {
        _grantedLives = 0;
        _arrivedLives = 0;
        _grantedMinutes = 0;
        _arrivedMinutes = 0;
    }
}
