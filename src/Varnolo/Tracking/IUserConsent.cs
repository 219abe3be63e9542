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

    event Action<bool>? Changed;
}

public sealed class UserConsent(Stageprefs preferences) : BaseService(autoInitialize: false), IUserConsent
{
    private const string Key = "USER_CONSENT";

    public event Action<bool>? Changed;

    public bool IsGiven
    {
        get => preferences.GetInt(Key) == 1;
        set
        {
            if (value == IsGiven) return;
            preferences.Set(Key, value ? 1 : 0);
            preferences.Save();
            Changed.Tell(value, nameof(UserConsent));
        }
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }

    protected override Task OnInitialize() => Task.CompletedTask;
}
