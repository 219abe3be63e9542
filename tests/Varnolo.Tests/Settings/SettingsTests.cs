using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Online;
using Varnolo.Settings;
using Varnolo.Sound;
using Varnolo.Tracking;

namespace Varnolo.Tests.Settings;

public sealed class SettingsTests : IDisposable, GameSettingsUpdatedListener
{
    private const string Key = "GAME_SETTINGS";

    private readonly HeadlessHost _host = new();
    private readonly NoHaptics _haptics = new();
    private int _updates;

    public void Dispose()
    {
        _host.Dispose();
        ServicesConfigurationProvider.Reset();
    }

    public void OnGameSettingsUpdated() => _updates++;

    private SettingsManager Open(string stored)
    {
        _host.Stage.Prefs.Set(Key, stored);
        var services = new SceneServices(_host.Stage.Prefs, _haptics);
        ServicesConfigurationProvider.Instance.RegisterSceneScopedServicesConfiguration(services, -1);
        services.ConfigureServicesAndDependencies(null);
        _host.Stage.Scenes.Show("Test", [NoiseManager.Build(), new("Managers") { new Initializer(), new SettingsManager() }]);
        _host.Step();
        return SettingsManager.Instance!;
    }

    [Fact]
    public void A_choice_is_heard_at_once_and_kept()
    {
        var manager = Open("""{"sfx":false,"quality":7,"notificationFrequencyData":{"LivesFullCurrentDailyCount":2},"unknown":1}""");
        var (settings, sets) = (manager.GameSettings, NoiseManager.GetNoiseSets().ToDictionary(static set => set.Node.Name));
        Assert.Equal((false, true), (sets["Sfx"].Active, sets["Music"].Active));
        Assert.Equal((Quality.High, true, 2), (settings.Quality, _haptics.IsEnabled, settings.NotificationFrequencyData[NotificationType.LivesFull]));

        settings.AddGameSettingsUpdatedListener(this);
        settings.SetSFX(true);
        settings.SetMusic(false);
        settings.SetVibration(false);
        settings.IncrementNotificationType(NotificationType.StoreChest);
        manager.ApplySettings();
        Assert.Equal((true, false, false, 2), (sets["Sfx"].Active, sets["Music"].Active, _haptics.IsEnabled, _updates));
        Assert.StartsWith("""{"sfx":true,"music":false,"adsOnData":false,"vibration":false,"quality":2,"deviceLanguage":true,"analytics":true,"signedIn":0,"notificationFrequencyData":{"StoreChestCurrentDailyCount":1,""", _host.Stage.Prefs.GetString(Key));
    }

    [Theory]
    [InlineData("")]
    [InlineData("{ what")]
    [InlineData("""{"music":false,"vibration":"perhaps"}""")]
    public void Without_a_sound_document_the_usual_settings_hold(string stored)
    {
        using var log = new ErrorLog();
        var settings = Open(stored).GameSettings;
        Assert.True(settings is { Sfx: true, Music: true, Vibration: true, Quality: Quality.High });
        Assert.True(_haptics.IsEnabled);
        Assert.Equal(stored.Length > 0 ? 1 : 0, log.Errors.Count);
    }

    [Theory]
    [InlineData(24 * 3600, "1d 0h", "1440 mins")]
    [InlineData(24 * 3600 - 1, "23h 59m", "1440 mins")]
    [InlineData(65, "1m 5s", "2 mins")]
    [InlineData(60, "1m 0s", "1 min")]
    [InlineData(.5, "0s", "0 min")]
    [InlineData(-7, "0s", "0 min")]
    public void Countdowns_show_their_largest_units(double seconds, string biggest, string minutes)
    {
        var time = TimeSpan.FromSeconds(seconds);
        Assert.Equal(biggest, time.ShowBiggestTime());
        if (seconds >= 0) Assert.Equal(minutes, time.ShowTotalMinutes());
    }

    private sealed class SceneServices(Stageprefs preferences, IHaptics haptics) : ServicesConfiguration
    {
        protected override void ConfigureServices(IServiceRegistry serviceRegistry)
        {
            var consent = serviceRegistry.RegisterService<IUserConsent>(new UserConsent(preferences))!;
            serviceRegistry.RegisterService<ICrashReporter>(new CrashReporter(null, consent));
            serviceRegistry.RegisterService<IPlayerIdProvider>(null);
            serviceRegistry.RegisterService<IConsentFlow>(null);
            serviceRegistry.RegisterService(new GameSettings(haptics));
        }
    }
}
