using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Tracking;

/// <summary>
/// Whether the player agrees to be recognised in reports. Everything that sends or keeps reports asks here: without
/// consent they carry no id of the player.
/// </summary>
public interface IUserConsent : IService
{
    /// <summary>Off until the player agrees, and kept between runs.</summary>
    bool IsGiven { get; set; }

    /// <summary>Whether the player has ever been asked.</summary>
    bool IsAnswered { get; }

    /// <summary>Whether the law wants the player to be able to change the answer; the settings offer it then.</summary>
    bool IsGdprRegion => true;

    event Action<bool>? Changed;
}

/// <summary>The question whether the player lets himself be tracked, where a platform demands it. Its start ends with the answer, and nobody fetches adverts before.</summary>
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
            if (value != before) Changed.Tell(value, nameof(UserConsent));
        }
    }

    public bool IsAnswered => preferences.Has(Key);

    protected override Task OnInitialize() => Task.CompletedTask;
}
