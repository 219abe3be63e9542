using Varnolo.Core.Services;
using Varnolo.Economy.Ads;

namespace Varnolo.Economy.StandIns;

/// <summary>Adverts that this machine shows by itself. They earn nothing, but they take their time like others.</summary>
public sealed partial class LocalAdverts() : BaseService(autoInitialize: false), IAdNetwork
{
    private readonly HashSet<AdType> _loaded = [];

    [Injected] private partial StandInAnswers Answers { get; }
    [Injected] private partial IStandInScreens Screens { get; }

    public Task<bool> Start(string userId) => Task.FromResult(true);

    public Task<bool> Load(AdType type)
    {
        // Between matches nobody wants to see what pays for nothing.
        if (type == AdType.Rewarded || Answers.HasTestStore) _loaded.Add(type);
        return Task.FromResult(_loaded.Contains(type));
    }

    public bool IsReady(AdType type) => _loaded.Contains(type) && Answers.Advert != AdOutcome.NoneAvailable;

    public async Task<AdOutcome> Show(AdType type, string placement)
    {
        _loaded.Remove(type);
        return Answers.Advert ?? await Screens.ShowAdvert(type);
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
