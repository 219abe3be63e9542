/*
 * Keeps the listeners to be told when the map's nodes change, and calls them on request.
 */
using Varnolo.Core.Utilities;

namespace Varnolo.Match.Session.Sagas;

public sealed partial class CharacterNodeManager
{
    public interface UpdateNodesListener
    {
        void OnUpdateNodes();
    }

    private readonly List<UpdateNodesListener> _updateNodesListeners = [];

    public void AddUpdateNodesListener(UpdateNodesListener listener) => _updateNodesListeners.AddUnique(listener);

    public void RemoveUpdateNodesListener(UpdateNodesListener listener) => _updateNodesListeners.Remove(listener);

    public void TriggerUpdateNodesListeners()
    {
        // Loops over a copy, so a listener may add or remove listeners during its call.
        foreach (var listener in _updateNodesListeners.ToArray()) listener.OnUpdateNodes();
    }
}
