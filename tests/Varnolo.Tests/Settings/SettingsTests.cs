/*
 * Follows settings from stored text to their effect on sound, haptics and listeners, and back to
 * the saved text. The first two tests build a SettingsScene from JSON, while the others call the
 * countdown and email helpers directly. The class is its own listener and counts in _updates,
 * which starts at 0 because xUnit creates an instance for each test case.
 */
using Varnolo.Core.Utilities;
using Varnolo.Settings;

namespace Varnolo.Tests.Settings;

public sealed class SettingsTests : GameSettingsUpdatedListener
{
    private int _updates;

    void GameSettingsUpdatedListener.OnGameSettingsUpdated() => _updates++;

    [Fact]
    public void Changed_settings_are_applied_immediately_and_saved()
    {
        // Music and vibration are missing and must come out as on. Quality 7 must become High,
        // which is saved as 2 below, and the unknown field must do no harm.
        using var scene = new SettingsScene("""{"sfx":false,"quality":7,"notificationFrequencyData":{"LivesFullCurrentDailyCount":2},"unknown":1}""");
        var settings = scene.Manager.GameSettings;
        Assert.False(scene.Set("Sfx").Active);
        Assert.True(scene.Set("Music").Active);
        Assert.Equal(Quality.High, settings.Quality);
        Assert.True(scene.Haptics.IsEnabled);
        Assert.Equal(2, settings.NotificationFrequencyData[NotificationType.LivesFull]);

        // Added after the scene has loaded its settings, so updates during startup aren't counted.
        settings.AddGameSettingsUpdatedListener(this);
        settings.SetSFX(true);
        settings.SetMusic(false);
        settings.SetVibration(false);
        settings.IncrementNotificationType(NotificationType.StoreChest);
        scene.Manager.ApplySettings();
        Assert.True(scene.Set("Sfx").Active);
        Assert.False(scene.Set("Music").Active);
        Assert.False(scene.Haptics.IsEnabled);
        Assert.Equal(2, _updates);
        // Compares the beginning alone: the field order matters up to the StoreChest count, and
        // what follows is free.
        Assert.StartsWith(
            """{"sfx":true,"music":false,"adsOnData":false,"vibration":false,"quality":2,"deviceLanguage":true,"analytics":true,"signedIn":0,"notificationFrequencyData":{"StoreChestCurrentDailyCount":1,""",
            scene.Stored);
    }

    [Theory]
    [InlineData("")]
    [InlineData("{ what")]
    [InlineData("""{"music":false,"vibration":"perhaps"}""")]
    public void Missing_or_invalid_settings_are_replaced_by_defaults(string stored)
    {
        // Opened before the scene, because the settings are read while the scene is being built.
        using var log = new ErrorLog();
        using var scene = new SettingsScene(stored);
        // The last case holds a valid "music":false, yet music must be on: one bad field discards
        // the whole text.
        Assert.True(scene.Manager.GameSettings is { Sfx: true, Music: true, Vibration: true, Quality: Quality.High });
        Assert.True(scene.Haptics.IsEnabled);
        Assert.Equal(stored.Length > 0 ? 1 : 0, log.Errors.Count);
    }

    /// <summary>
    /// The largest units are cut off, but minutes are rounded up from whole seconds: 65 seconds
    /// give 2 mins and 86,399 give 1440, while half a second counts as 0.
    /// </summary>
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

    [Fact]
    public void A_support_email_contains_the_address_and_the_text()
    {
        // In a mailto link, a bare & would start another field and a bare % would be read as an
        // escape, so both have to be encoded.
        var link = EMailManager.BuildLink("support@varnolo.example", "50 % & more\nname@there");
        Assert.Equal("mailto", link.Scheme);
        Assert.Equal("support@varnolo.example", $"{link.UserInfo}@{link.Host}");
        Assert.EndsWith("50%20%25%20%26%20more%0Aname%40there", link.AbsoluteUri);
    }
}
