using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Tracking;

/// <summary>
/// Whether the player agrees to be identified in reports. All services that send or store reports check this. Without consent, reports don't contain the
/// player's ids.
/// </summary>
public interface IUserConsent : IService
{
    /// <summary>False until the player agrees. The answer is saved.</summary>
    bool IsGiven { get; set; }

    /// <summary>Whether the player has ever given or refused their consent.</summary>
    bool IsAnswered { get; }

    /// <summary>Whether players have a legal right to change their answer. If so, the settings offer it.</summary>
    bool IsGdprRegion => true;

    event Action<bool>? Changed;
}

/// <summary>
/// Asks for permission to track the player, on platforms that require it. Its initialisation completes when the player has answered. No adverts are loaded
/// before that.
/// </summary>
public interface ITrackingPrompt : IService;

internal sealed class UserConsent(Stageprefs preferences) : BaseService(autoInitialize: false), IUserConsent
{
    private const string Key = "USER_CONSENT";

    public event Action<bool>? Changed;

    public bool IsGiven
    {
        get => preferences.GetInt(Key) == 1;
        set
        {
            var before = IsGiven;
            preferences.Set(Key, value ? 1 : 0);
            preferences.Save();
            if (value != before) Changed.Raise(value, nameof(UserConsent));
        }
    }

    public bool IsAnswered => preferences.Has(Key);

    protected override Task OnInitialize() => Task.CompletedTask;
}
