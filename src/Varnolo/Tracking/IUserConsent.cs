using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Tracking;

/// <summary>
/// Whether the player agrees to be identified in reports. Everything that sends or stores reports checks this: without
/// consent, reports contain no id of the player.
/// </summary>
public interface IUserConsent : IService
{
    /// <summary>False until the player agrees. The answer is saved.</summary>
    bool IsGiven { get; set; }

    /// <summary>Whether the player has ever given an answer.</summary>
    bool IsAnswered { get; }

    /// <summary>Whether players have a legal right to change their answer, in which case the settings offer it.</summary>
    bool IsGdprRegion => true;

    event Action<bool>? Changed;
}

/// <summary>
/// Asks for permission to track the player, on platforms that require it. Its initialisation completes with
/// the answer, and no adverts are loaded before that.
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
