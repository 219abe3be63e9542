using Stagix;
using Varnolo.Art;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;

namespace Varnolo.Boards.Stones;

/// <summary>
/// The pool of agents that show stones. It hands them out and takes them back, finds them by stone id and sets their
/// skins. The stones are children of its node.
/// </summary>
public sealed class StoneEntityAgentPool(IEnumerable<StoneSet> stoneSets) : Stagelet, IStoneLandingSource
{
    private readonly Dictionary<string, Func<StoneSkin>> _skins = stoneSets.ToDictionary(static set => set.Id, StoneSkin.From);
    private readonly Queue<StoneEntityAgent> _availableAgents = new();
    private readonly List<StoneEntityAgent> _activeAgents = [];
    private readonly Dictionary<string, StoneEntityAgent> _agentsById = [];
    private string? _playerStoneSkin, _opponentStoneSkin;

    public event Action<RawStoneLandingData>? OnStoneLanding;

    /// <summary>The agents in use, in the order in which they were taken from the pool.</summary>
    public IReadOnlyList<StoneEntityAgent> ActiveAgents => _activeAgents;

    string IStoneLandingSource.Name => Node.Name;

    public void InitializePool(int count)
    {
        for (var i = 0; i < count; i++) _availableAgents.Enqueue(CreateNewAgent());
    }

    public void SetMatchStoneSkins(string? playerSkin, string? opponentSkin)
    {
        _playerStoneSkin = playerSkin;
        _opponentStoneSkin = opponentSkin;
    }

    /// <summary>Returns agents for new stones in a slot, with the skin of the slot's side.</summary>
    public List<StoneEntityAgent> PullAgents(IEnumerable<SlotEntity> entities, int slotIndex)
    {
        var skin = slotIndex <= BoardStateData.PlayerStore ? _playerStoneSkin : _opponentStoneSkin;
        if (string.IsNullOrEmpty(skin)) Log.Error("stoneTextureId is null");
        return [.. entities.Select(entity => PullAgent(entity, skin))];
    }

    public StoneEntityAgent? GetAgent(string? id) => id == null ? null : _agentsById.GetValueOrDefault(id);

    public void ReleaseAgent(StoneEntityAgent agent)
    {
        if (!_activeAgents.Remove(agent)) return;
        if (agent.EntityId is { } id && _agentsById.GetValueOrDefault(id) == agent) _agentsById.Remove(id);
        agent.Reset();
        agent.Node.Active = false;
        _availableAgents.Enqueue(agent);
    }

    public void ReleaseAllAgents()
    {
        for (var i = _activeAgents.Count - 1; i >= 0; i--) ReleaseAgent(_activeAgents[i]);
    }

    /// <summary>The playback speed of the stones' animations. 0 freezes them.</summary>
    public float TimeScale { get; set; } = 1;

    /// <summary>Advances all stones by one frame and returns whether all are at rest.</summary>
    public bool UpdateAgents()
    {
        var areAllAtRest = true;
        for (var i = 0; i < _activeAgents.Count; i++)
        {
            var agent = _activeAgents[i];
            if (!agent.HasAction) continue;
            agent.UpdateAgent();
            if (agent.IsActionComplete) agent.ClearAction();
            if (agent.HasAction) areAllAtRest = false;
        }
        for (var i = _activeAgents.Count - 1; i >= 0; i--)
            if (_activeAgents[i].FlagForRelease) ReleaseAgent(_activeAgents[i]);
        return areAllAtRest;
    }

    private StoneEntityAgent PullAgent(SlotEntity entity, string? skin)
    {
        if (!_availableAgents.TryDequeue(out var agent)) agent = CreateNewAgent();
        agent.Node.Active = true;
        agent.Initialize(entity);
        _activeAgents.Add(agent);
        _agentsById[entity.Id] = agent;
        ApplySkin(agent, skin);
        return agent;
    }

    // Replace an unknown skin, including "default", with the first one. Otherwise the agent would keep its skin from the previous match.
    private void ApplySkin(StoneEntityAgent agent, string? skin)
    {
        if (skin == null || !_skins.ContainsKey(skin)) skin = _skins.Keys.First();
        if (skin != agent.StoneSkin?.SkinId) agent.SetSkin(_skins[skin]());
    }

    private StoneEntityAgent CreateNewAgent()
    {
        var agent = new StoneEntityAgent { Landed = landing => OnStoneLanding?.Invoke(landing), TimeScale = () => TimeScale };
        var node = new Stagenode($"Stone_{_availableAgents.Count + _activeAgents.Count}", Rect.Around(0, 0, StoneSkin.Width, StoneSkin.Width)) { agent };
        node.Active = false;
        Node.Add(node);
        return agent;
    }
}
