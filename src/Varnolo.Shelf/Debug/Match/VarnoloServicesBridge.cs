using Varnolo.Core.Services;
using Varnolo.Match.Engine;

namespace Varnolo.Debug.Match;

/// <summary>Hands the services of the match to development tools. The first one outlives its scene; any other removes its node.</summary>
internal sealed partial class VarnoloServicesBridge : StageletServiceReceiver
{
    public static VarnoloServicesBridge? Instance { get => field.OnStage(); private set; }

    [Injected] public partial IVarnoloCoreService VarnoloCoreService { get; }
    [Injected] public partial IMatchStateService MatchStateService { get; }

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
