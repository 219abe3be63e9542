/*
 * Collects level numbers in an in-memory set that starts empty with each new instance.
 */
using Varnolo.Core.Services;

namespace Varnolo.Ui.Map;

/// <summary>Remembers which levels the map has shown as completed.</summary>
internal sealed class NodeService() : BaseService(autoInitialize: false)
{
    private readonly HashSet<int> _completedSagaNodes = [];

    public void AddCompletedNode(INodeState state)
    {
        // States of other types are ignored, and adding the same level again changes nothing.
        if (state is CompletedState) _completedSagaNodes.Add(state.CurrentLevel);
    }

    public bool HasNodeBeenCompleted(int level) => _completedSagaNodes.Contains(level);

    protected override Task OnInitialize() => Task.CompletedTask;
}
