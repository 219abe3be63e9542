using Newtonsoft.Json;
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Tracking;

namespace Varnolo.Settings;

public interface GameSettingsUpdatedListener { void OnGameSettingsUpdated(); }

public interface SignInUpdateListener { void OnSignInUpdate(); }

public enum Quality { Low, Medium, High }

[Flags]
public enum SignInOptions { PlayGames = 1 }

/// <summary>Lets players change their consent to the use of their data. <see cref="Ask"/> returns false if they don't answer.</summary>
public interface IConsentFlow : IService
{
    Task<bool> Ask();
}

/// <summary>The player's settings. <see cref="SettingsManager"/> stores and applies them.</summary>
public sealed partial class GameSettings(IHaptics haptics) : BaseService(autoInitialize: false)
{
    private readonly ListenerList<GameSettingsUpdatedListener> _updateListeners = new(nameof(GameSettings));
    private readonly ListenerList<SignInUpdateListener> _signInListeners = new(nameof(GameSettings));
    private Document _document = new();

    [Injected] private partial IUserConsent Consent { get; }
    [Injected] private partial IConsentFlow ConsentFlow { get; }
    [Injected] private partial ICrashReporter CrashReporter { get; }
    [Injected] private partial IPlayerIdProvider PlayerIds { get; }

    public bool Sfx => _document.Sfx;
    public bool Music => _document.Music;
    public bool AdsOnData => _document.AdsOnData;
    public bool Vibration => _document.Vibration;
    public Quality Quality => _document.Quality;
    public bool DeviceLanguage => _document.DeviceLanguage;
    public bool Analytics => _document.Analytics;
    public NotificationFrequencyData NotificationFrequencyData => _document.NotificationFrequencyData;

    /// <summary>Haptic feedback, which the player can switch off.</summary>
    public IHaptics Haptics => haptics;

    // These store the setting and notify the listeners. SettingsManager.ApplySettings must be called afterwards.
    public void SetSFX(bool isOn) => Change(document => document.Sfx = isOn);
    public void SetMusic(bool isOn) => Change(document => document.Music = isOn);
    public void SetAdsOnData(bool isOn) => Change(document => document.AdsOnData = isOn);
    public void SetQuality(Quality quality) => Change(document => document.Quality = quality);

    /// <summary>Switches vibration on or off. The listeners aren't notified, because this already applies the setting.</summary>
    public void SetVibration(bool isOn)
    {
        _document.Vibration = isOn;
        haptics.IsEnabled = isOn;
    }

    public bool IsSignedIn(SignInOptions options) => (_document.SignedIn & options) == options;

    public void SetSignedIn(SignInOptions options)
    {
        _document.SignedIn |= options;
        _signInListeners.Notify(static listener => listener.OnSignInUpdate());
    }

    /// <summary>Records that the player has signed out. The listeners are only notified when players sign in.</summary>
    public void SetSignedOut(SignInOptions options)
    {
        _document.SignedIn &= ~options;
        Log.Info($"[GameSettings] Signed in status is now {_document.SignedIn}");
    }

    public void IncrementNotificationType(NotificationType notificationType) => NotificationFrequencyData[notificationType]++;

    public void AddGameSettingsUpdatedListener(GameSettingsUpdatedListener listener) => _updateListeners.AddOnce(listener);
    public void RemoveGameSettingsUpdatedListener(GameSettingsUpdatedListener listener) => _updateListeners.Remove(listener);
    public void TriggerGameSettingsUpdatedListeners() => _updateListeners.Notify(static listener => listener.OnGameSettingsUpdated());
    public void AddSignInUpdateListener(SignInUpdateListener listener) => _signInListeners.AddOnce(listener);
    public void RemoveSignInUpdateListener(SignInUpdateListener listener) => _signInListeners.Remove(listener);

    /// <summary>Asks players for their consent to the use of their data. Crash reports only contain the player's id if they consent.</summary>
    public async Task LoadAndShowCmpFlow()
    {
        if (!await ConsentFlow.Ask()) return;
        var playerId = Consent.IsGiven ? await PlayerIds.Initialize() : "";
        CrashReporter.SetCustomKey("UserID", playerId);
        CrashReporter.SetUserId(playerId);
    }

    internal string ToJson() => JsonConvert.SerializeObject(_document);

    /// <summary>Applies settings from stored JSON. Invalid JSON changes nothing.</summary>
    internal void Overwrite(string json)
    {
        // Change a copy, because invalid JSON may only fail after some settings have been read.
        var document = JsonConvert.DeserializeObject<Document>(ToJson())!;
        try
        {
            JsonConvert.PopulateObject(json, document, new() { NullValueHandling = NullValueHandling.Ignore });
        }
        catch (JsonException exception)
        {
            Log.Error($"[GameSettings] Could not read the settings; using the defaults: {exception.Message}");
            return;
        }
        document.Quality = (Quality)Math.Clamp((int)document.Quality, (int)Quality.Low, (int)Quality.High);
        _document = document;
        haptics.IsEnabled = Vibration;
    }

    protected override Task OnInitialize()
    {
        haptics.Initialize();
        haptics.IsEnabled = Vibration;
        NotificationFrequencyData.Reset();
        return Task.CompletedTask;
    }

    private void Change(Action<Document> change)
    {
        change(_document);
        TriggerGameSettingsUpdatedListeners();
    }

    internal sealed class Document
    {
        [JsonProperty("sfx")] public bool Sfx { get; set; } = true;
        [JsonProperty("music")] public bool Music { get; set; } = true;
        [JsonProperty("adsOnData")] public bool AdsOnData { get; set; }
        [JsonProperty("vibration")] public bool Vibration { get; set; } = true;
        [JsonProperty("quality")] public Quality Quality { get; set; } = Quality.High;
        [JsonProperty("deviceLanguage")] public bool DeviceLanguage { get; set; } = true;
        [JsonProperty("analytics")] public bool Analytics { get; set; } = true;
        [JsonProperty("signedIn")] public SignInOptions SignedIn { get; set; }
        [JsonProperty("notificationFrequencyData")] public NotificationFrequencyData NotificationFrequencyData { get; set; } = new();
    }
}
