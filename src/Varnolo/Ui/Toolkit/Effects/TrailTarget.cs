using Stagix;

namespace Varnolo.Ui.Toolkit.Effects;

/// <summary>Makes the particles of the effect on its node fly to a place on the screen.</summary>
public sealed class TrailTarget : Stagelet
{
    /// <summary>The ID of the <see cref="TrailTargetPoint"/> to look up at the start.</summary>
    public string TargetPointId { get; init; } = "";
    public required IReadOnlyList<ParticleSystem> ParticleSystems { get; init; }

    /// <summary>The node to fly to. Defaults to the component's own node.</summary>
    public Stagenode? Target { get; set; }

    public void SetTarget(Stagenode target)
    {
        Target = target;
        UpdateTarget();
    }

    public void UpdateTarget()
    {
        foreach (var system in ParticleSystems) UpdateTargetOf(system);
    }

    public void UpdateTargetOf(ParticleSystem system) => system.Goal = (Target.IfAlive() ?? Node).WorldPosition;

    protected override void Start()
    {
        if (TargetPointId.Length > 0 && TrailTargetPoint.Find(TargetPointId) is { } point) SetTarget(point.Node);
    }

    protected override void Update()
    {
        if (Node.Get<ParticleEffect>() is { Showing: true }) UpdateTarget();
    }
}

/// <summary>A target that trails find by its ID.</summary>
internal sealed class TrailTargetPoint(string id) : Stagelet
{
    private static readonly List<TrailTargetPoint> All = [];

    public string Id => id;

    internal static TrailTargetPoint? Find(string id) => All.Find(point => point.Id == id);

    protected override void Awake() => All.Add(this);

    protected override void OnDestroy() => All.Remove(this);
}
