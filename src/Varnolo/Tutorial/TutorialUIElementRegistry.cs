using System.Diagnostics.CodeAnalysis;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Session;

namespace Varnolo.Tutorial;

/// <inheritdoc cref="ITutorialUIElementRegistry"/>
public sealed class TutorialUIElementRegistry() : BaseService(autoInitialize: false), ITutorialUIElementRegistry
{
    private readonly Dictionary<string, Stagenode> _slots = [], _boosts = [];

    public void RegisterSlot(string key, Stagenode slot) => Register(_slots, key, slot);

    public void RegisterBoost(string boostId, Stagenode button) => Register(_boosts, boostId, button);

    public bool TryGetElement(string key, [NotNullWhen(true)] out Stagenode? element)
    {
        ArgumentException.ThrowIfNullOrEmpty(key);
        element = _slots.GetValueOrDefault(key) ?? _boosts.GetValueOrDefault(key);

        // Boards go, and with them what stood on them.
        if (element is { IsDestroyed: true }) element = null;
        return element != null;
    }

    public Stagenode GetElement(string key) => TryGetElement(key, out var element) ? element : throw new KeyNotFoundException($"[TutorialUIElementRegistry] No element registered with key '{key}'");

    public bool IsElementRegistered(string key) => TryGetElement(key, out _);

    public void ClearAll()
    {
        ClearSlots();
        ClearBoosts();
    }

    public void ClearSlots() => _slots.Clear();

    public void ClearBoosts() => _boosts.Clear();

    protected override Task OnInitialize() => Task.CompletedTask;

    private static void Register(Dictionary<string, Stagenode> elements, string key, Stagenode element)
    {
        ArgumentException.ThrowIfNullOrEmpty(key);
        ArgumentNullException.ThrowIfNull(element);
        elements[key] = element;
    }
}
