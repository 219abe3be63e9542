using Varnolo.Core.Services;

namespace Varnolo.Match.Session;

/// <summary>The event that rewards levels won one after the other.</summary>
public interface IStreakFusionService : IService
{
    bool CanShowOnVictoryScreen => false;
    bool CanShowOnDefeatScreen => false;

    /// <summary>Puts the streak at stake for a level.</summary>
    void TryReserveStreakFusion(int level) { }

    bool IsActive(out int goal, out int current)
    {
        goal = current = 0;
        return false;
    }
}

/// <summary>Stands in while no such event can run.</summary>
public sealed class NoStreakFusion() : BaseService(autoInitialize: false), IStreakFusionService
{
    protected override Task OnInitialize() => Task.CompletedTask;
}
