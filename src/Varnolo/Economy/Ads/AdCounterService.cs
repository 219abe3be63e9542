using System.Globalization;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Economy.Spends;

namespace Varnolo.Economy.Ads;

/// <summary>The countdown to the next chest that can be opened with an advert. It's saved, so it continues while the game is closed.</summary>
public sealed partial class AdCounterService(Stageprefs preferences) : BaseService(autoInitialize: true)
{
    private const string Name = "AdChest", EndKey = "AD_CHEST_END", LengthKey = "AD_CHEST_SECONDS";

    [Injected] private partial PersistentTimeCounterManager Counters { get; }

    public PersistentTimeCounter Counter => Counters.GetCounter(Name);

    public bool IsOnCooldown => !Counter.IsCompleted;

    public int GetRemainingSeconds() => Counter.RemainingTimeInt;

    /// <summary>Closes the chest for the given number of seconds.</summary>
    public void Start(int seconds)
    {
        Counter.StartCounter(seconds);
        preferences.Set(EndKey, Counter.TargetTime.Ticks.ToString(CultureInfo.InvariantCulture));
        preferences.Set(LengthKey, seconds);
        preferences.Save();
    }

    protected override async Task OnInitialize()
    {
        await Counters.Initialize();
        if (!long.TryParse(preferences.GetString(EndKey), CultureInfo.InvariantCulture, out var ticks)) return;
        if (ticks <= 0 || ticks >= DateTime.MaxValue.Ticks) return;
        Counter.StartCounterTo(new(ticks, DateTimeKind.Utc));
        // If more time is left than at the start, the clock was set back. Save the new end, or the countdown would restart at every launch.
        var seconds = preferences.GetInt(LengthKey, int.MaxValue);
        if (Counter.RemainingTime > seconds) Start(seconds);
    }
}
