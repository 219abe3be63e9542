using Varnolo.Core.Services;
using Varnolo.Match.Engine;

namespace Varnolo.Debug.Match;

/// <summary>
/// Gives development tools access to the services of the match. The first instance survives scene changes; others remove their node.
/// </summary>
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
        // The services must be injected first, because they can only be found while the node is in its original scene.
        base.Awake();
        Node.SurviveSceneLoads();
    }
}
