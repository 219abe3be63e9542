/*
 * Gives each map its own list of unlock listeners, stored outside MapDisplay. Adding, removing and
 * triggering all go through GetUnlockListeners, which creates the list on first use.
 */
using System.Runtime.CompilerServices;
using Varnolo.Core.Services;

namespace Varnolo.Ui.Map;

/// <summary>Notified whenever a <see cref="MapNodeDisplay"/> on a map is unlocked.</summary>
internal interface MapNodeUnlockListener
{
    void OnMapNodeUnlock(MapNodeDisplay node);
}

/// <summary>Members of <see cref="MapDisplay"/> for maps of individual nodes.</summary>
internal static class MapDisplayExtensions
{
    /// <summary>
    /// Holds its keys weakly, so this static table doesn't keep a map alive.
    /// </summary>
    private static readonly ConditionalWeakTable<MapDisplay, ListenerList<MapNodeUnlockListener>> UnlockListeners = [];

    extension(MapDisplay map)
    {
        public void AddMapNodeUnlockListener(MapNodeUnlockListener listener) => GetUnlockListeners(map).AddOnce(listener);

        public void RemoveMapNodeUnlockListener(MapNodeUnlockListener listener) => GetUnlockListeners(map).Remove(listener);

        // The node is passed as an argument so that the static lambda needs no capture.
        public void TriggerMapNodeUnlockListeners(MapNodeDisplay node) =>
            GetUnlockListeners(map).Notify(node, static (listener, node) => listener.OnMapNodeUnlock(node));
    }

    private static ListenerList<MapNodeUnlockListener> GetUnlockListeners(MapDisplay map) => UnlockListeners.GetValue(map, static _ => new(nameof(MapDisplay)));
}
