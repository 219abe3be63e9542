/*
 * Keeps stage nodes under string keys in two maps, one for slots and one for boosts, so that a
 * caller can find either kind by its key alone. Registration goes through Register, which refuses
 * bad input, and retrieval through TryGet, which also drops nodes that have been destroyed. An
 * entry stays until it is overwritten, cleared or found destroyed during retrieval.
 */
using System.Diagnostics.CodeAnalysis;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Session;

namespace Varnolo.Tutorial;

/// <inheritdoc cref="ITutorialUIElementRegistry"/>
internal sealed class TutorialUIElementRegistry() : BaseService(autoInitialize: false), ITutorialUIElementRegistry
{
    private const string LogPrefix = "[TutorialUIElementRegistry]";

    private readonly Dictionary<string, Stagenode> _slots = [], _boosts = [];

    public void RegisterSlot(string key, Stagenode slot) => Register(_slots, "Slot", key, slot);

    public void RegisterBoost(string boostId, Stagenode button) => Register(_boosts, "Boost", boostId, button);

    /// <summary>
    /// Slots are searched first, so a slot hides a boost with the same key. Despite the bool
    /// result, this throws for a null or empty key and for a destroyed node.
    /// </summary>
    public bool TryGetElement(string key, [NotNullWhen(true)] out Stagenode? element)
    {
        CheckKey(key, "get element");
        return TryGet(_slots, "Slot", key, out element) || TryGet(_boosts, "Boost", key, out element);
    }

    public Stagenode GetElement(string key) =>
        TryGetElement(key, out var element) ? element : throw new KeyNotFoundException($"{LogPrefix} No element registered with key '{key}'");

    /// <summary>
    /// Looks only at the keys: a destroyed node still counts as registered here, although
    /// TryGetElement would throw for it.
    /// </summary>
    public bool IsElementRegistered(string key)
    {
        CheckKey(key, "check registration");
        return _slots.ContainsKey(key) || _boosts.ContainsKey(key);
    }

    public void ClearAll()
    {
        ClearSlots();
        ClearBoosts();
    }

    public void ClearSlots() => _slots.Clear();

    public void ClearBoosts() => _boosts.Clear();

    protected override Task OnInitialize() => Task.CompletedTask;

    private static void Register(Dictionary<string, Stagenode> elements, string kind, string key, Stagenode element)
    {
        CheckKey(key, $"register {kind.ToLowerInvariant()}");
        if (element == null)
            throw new ArgumentNullException(nameof(element), $"{LogPrefix} Cannot register null element for {kind.ToLowerInvariant()} key: {key}");
        // Only the same map is checked, so a key shared by a slot and a boost is not logged.
        if (elements.ContainsKey(key)) Log.Error($"{LogPrefix} {kind} key '{key}' already registered, overwriting");
        elements[key] = element;
    }

    private static bool TryGet(Dictionary<string, Stagenode> elements, string kind, string key, [NotNullWhen(true)] out Stagenode? element)
    {
        if (!elements.TryGetValue(key, out element)) return false;
        if (element.IsDestroyed)
        {
            // This is a mistake in the code: the screen with the element should have removed it.
            elements.Remove(key);
            // The entry is already removed, so the next lookup of this key no longer fails here.
            throw new InvalidOperationException($"{LogPrefix} {kind} element '{key}' was destroyed but still registered");
        }
        return true;
    }

    private static void CheckKey(string key, string action)
    {
        if (string.IsNullOrEmpty(key)) throw new ArgumentException($"{LogPrefix} Cannot {action} with null or empty key", nameof(key));
    }
}
