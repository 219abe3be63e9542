using Varnolo.Core.Services;
using Varnolo.Economy.Ads;

namespace Varnolo.Economy.StandIns;

/// <summary>Adverts that this machine shows by itself. They earn nothing, but they take their time like others.</summary>
public sealed class LocalAdverts() : BaseService(autoInitialize: false), IAdNetwork
{
    private readonly HashSet<AdType> _loaded = [];
    private StandInAnswers _answers = null!;
    private IStandInScreens _screens = null!;

    public Task<bool> Start(string userId) => Task.FromResult(true);

    public Task<bool> Load(AdType type)
    {
        // Between matches nobody wants to see what pays for nothing.
        if (type == AdType.Rewarded || _answers.HasTestStore) _loaded.Add(type);
        return Task.FromResult(_loaded.Contains(type));
    }

    public bool IsReady(AdType type) => _loaded.Contains(type) && _answers.Advert != AdOutcome.NoneAvailable;

    public async Task<AdOutcome> Show(AdType type, string placement)
    {
        _loaded.Remove(type);
        return _answers.Advert ?? await _screens.ShowAdvert(type);
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _answers);
        dependencyResolver.Inject(out _screens);
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
