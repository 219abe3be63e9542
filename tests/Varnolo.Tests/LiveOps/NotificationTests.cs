/*
 * Checks when reminders about lives are scheduled, held back and shown. The test drives a
 * NotificationService by hand: losing focus plans reminders, moving the fake clock makes them due,
 * and ShowDue passes them to a FakeNotifier that records their titles. Two timelines run side by
 * side, since the service gets the fake clock while infinite lives are set from the real one.
 */
using Varnolo.Config;
using Varnolo.LiveOps.Notifications;
using Varnolo.Players.SaveGame;
using Varnolo.Settings;

namespace Varnolo.Tests.LiveOps;

public class NotificationTests
{
    [Fact]
    public void Players_are_notified_of_full_lives_only_while_they_are_away()
    {
        using var run = new GameRun();
        var clock = new Clock();
        var notifier = new FakeNotifier();
        using var service = new NotificationService(notifier, clock);
        service.ResolveDependencies(run.Resolver);
        run.Host.Run(service.Initialize);
        var lives = run.Get<Lives>();
        var settings = run.Get<GameSettings>();
        lives.SetToFull();
        // A life reserved for the current level isn't lost yet.
        Assert.True(lives.TryReserve(20));
        service.OnApplicationFocus(false);
        Assert.Empty(service.Scheduled);

        lives.Spend();
        lives.Spend();
        lives.ActivateInfiniteFor(TimeSpan.FromDays(1));
        service.OnApplicationFocus(false);
        // Two spent lives take twice the regeneration time of one. The seconds are divided by 60
        // because the distance from the fake clock is compared in whole minutes.
        Assert.Equal(
            [(NotificationType.LivesFull, 2 * SagaLivesConfig.Instance.SecondsToRegenerateSagaLife / 60), (NotificationType.EventInfiniteLives, 60)],
            service.Scheduled.Select(notification => (notification.Type, (int)(notification.Time - clock.Now).TotalMinutes)));
        service.OnApplicationFocus(true);
        clock.Now = clock.Now.AddHours(2);
        service.ShowDue();
        // Two hours pass the 60-minute reminder, so the empty list shows that coming back to the
        // game stops it.
        Assert.Empty(notifier.Shown);

        // If infinite lives end sooner, the notification comes earlier.
        lives.ActivateInfiniteUntil(DateTime.UtcNow.AddMinutes(31));
        service.OnApplicationFocus(false);
        var reminder = service.Scheduled.Single(static notification => notification.Type == NotificationType.EventInfiniteLives);
        Assert.Equal(15, (int)(reminder.Time - clock.Now).TotalMinutes);
        lives.ActivateInfiniteUntil(DateTime.UtcNow);
        clock.Now = clock.Now.AddHours(2);
        service.ShowDue();
        Assert.Equal(["All lives are back"], notifier.Shown);

        // Adds six hours to the four already passed, so all three departures still fall on the
        // first of January.
        for (var day = 0; day < 3; day++)
        {
            service.OnApplicationFocus(false);
            clock.Now = clock.Now.AddHours(2);
            service.ShowDue();
        }
        // The player is notified once a day, however often they leave.
        Assert.Equal(1, notifier.Shown.Count(static title => title == "All lives are back"));
        Assert.Equal(1, settings.NotificationFrequencyData[NotificationType.LivesFull]);
    }

    private sealed class FakeNotifier : INotifier
    {
        public List<string> Shown { get; } = [];

        public bool Show(string title, string text, Action opened)
        {
            Shown.Add(title);
            return true;
        }
    }

    private sealed class Clock : TimeProvider
    {
        /// <summary>
        /// Has to keep its UTC kind, because the conversion to DateTimeOffset would read an
        /// unspecified kind as local time.
        /// </summary>
        public DateTime Now { get; set; } = new(2030, 1, 1, 0, 0, 0, DateTimeKind.Utc);
        public override DateTimeOffset GetUtcNow() => Now;
    }
}
