using Varnolo.Core.Services;
using Varnolo.Match.Engine;

namespace Varnolo.Debug;

/// <summary>Hands the services of the match to development tools. The first one outlives its scene; any other removes its node.</summary>
public sealed class VarnoloServicesBridge : StageletServiceReceiver
{
    public static VarnoloServicesBridge? Instance { get => field.OnStage(); private set; }

    public IVarnoloCoreService VarnoloCoreService { get; private set; } = null!;
    public IMatchStateService MatchStateService { get; private set; } = null!;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        VarnoloCoreService = dependencyResolver.GetDependency<IVarnoloCoreService>();
        MatchStateService = dependencyResolver.GetDependency<IMatchStateService>();
    }

    protected override void Awake()
    {
        if (Instance != null)
        {
            Node.DestroyNow();
            return;
        }
        Instance = this;
        // First the services: only a node that still stands in its scene finds them.
        base.Awake();
        Node.SurviveSceneLoads();
    }
}
