/*
 * Lets objects register with the map to be told of unlocks, which a node reports once its padlock
 * and page have opened.
 */
using Varnolo.Core.Services;

namespace Varnolo.Ui.Map;

internal sealed partial class MapDisplay
{
    /// <summary>Notified whenever a <see cref="MapNodeDisplay"/> on the map is unlocked.</summary>
    public interface MapNodeUnlockListener
    {
        void OnMapNodeUnlock(MapNodeDisplay node);
    }

    private readonly ListenerList<MapNodeUnlockListener> _mapNodeUnlockListeners = new(nameof(MapDisplay));

    public void AddMapNodeUnlockListener(MapNodeUnlockListener listener) => _mapNodeUnlockListeners.AddOnce(listener);

    public void RemoveMapNodeUnlockListener(MapNodeUnlockListener listener) => _mapNodeUnlockListeners.Remove(listener);

    /// <summary>
    /// The node is handed over as an argument because the static lambda can't capture it, which
    /// spares a closure per call.
    /// </summary>
    public void TriggerMapNodeUnlockListeners(MapNodeDisplay node) =>
        _mapNodeUnlockListeners.Notify(node, static (listener, node) => listener.OnMapNodeUnlock(node));
}
