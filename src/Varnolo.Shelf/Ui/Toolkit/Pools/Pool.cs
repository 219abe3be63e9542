using System.Collections;
using System.Numerics;
using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Ui.Toolkit.Pools;

/// <summary>
/// Keeps returned nodes inactive and reuses them for the same mold. Nodes that it didn't create are destroyed instead, one at a time, to spread the work over
/// several frames.
/// </summary>
internal sealed class Pool : Stagelet
{
    /// <summary>How many nodes of a mold to create at the start.</summary>
    public sealed record PrepopulateObject(Stagemold Stagemold, int Amount = 1);

    private sealed class PoolObject(Stagemold stagemold, Stagenode instance)
    {
        private readonly (Vector2 Place, float Rotation, Vector2 Scale, Vector2 Size) _initialTransform = (
            instance.AnchoredPosition, instance.Rotation, instance.Scale, instance.SizeDelta);

        public Stagemold Stagemold => stagemold;
        public Stagenode Instance => instance;

        /// <summary>Whether the node is in use.</summary>
        public bool Deployed { get; private set; }

        /// <summary>How often the node has been used. Distinguishes its present use from earlier ones.</summary>
        public int UseCount { get; private set; }

        public void Deploy()
        {
            Deployed = true;
            UseCount++;
        }

        /// <summary>Makes the node available again, with the place and size that it had when it was created.</summary>
        public void Return()
        {
            (instance.AnchoredPosition, instance.Rotation, instance.Scale, instance.SizeDelta) = _initialTransform;
            Deployed = false;
        }
    }

    private static Pool? _instance;

    private readonly List<PoolObject> _pool = [];
    private readonly Queue<Stagenode> _destructionQueue = new();

    public static Pool? Instance
    {
        get
        {
            if (_instance.OnStage() == null) _instance = Stage.Current.Scenes.FindFirst<Pool>();
            return _instance;
        }
    }

    /// <summary>The time between the destruction of two nodes, in seconds.</summary>
    public float SpreadOutInterval { get; set; } = .5f;

    /// <summary>The molds of which a single node is created at the start.</summary>
    public IReadOnlyList<Stagemold> Prepopulates { get; init; } = [];

    /// <summary>The molds of which several nodes are created at the start.</summary>
    public IReadOnlyList<PrepopulateObject> MultiPrepopulates { get; init; } = [];

    /// <summary>Returns an active node of the mold. Only creates a new one if none is available.</summary>
    public Stagenode InstanceGet(Stagemold mold, Stagenode? parent)
    {
        _pool.RemoveAll(static record => record.Instance.IsDestroyed);
        var record = _pool.Find(record => record.Stagemold == mold && !record.Deployed);
        if (record == null) record = MakePooledInstance(mold);
        else
        {
            foreach (var recycler in record.Instance.AllBelow<Pooler.IPoolObjectRecycler>(onlyActive: false).ToArray())
                recycler.OnPoolerRecycle(record.Instance);
        }

        record.Deploy();
        record.Instance.SetParent(parent, keepWorldPlace: false);
        record.Instance.Active = true;
        return record.Instance;
    }

    /// <summary>Makes a node available again, or destroys it if it isn't from this pool.</summary>
    public void InstanceReturn(Stagenode instance)
    {
        if (instance.IsDestroyed) return;
        var record = Find(instance);
        instance.Active = false;
        instance.SetParent(Node, keepWorldPlace: false);
        if (record != null) record.Return();
        else DestroyInTurn(instance);
    }

    /// <summary>Calls <see cref="InstanceReturn"/> after a delay, unless the node has been returned and used again in the meantime.</summary>
    public void CallDestroyAfter(Stagenode instance, float seconds) => StartRoutine(ReturnLater(instance, Find(instance)?.UseCount, seconds));

    protected override void Awake() => _instance = this;

    protected override void OnEnable() => StartRoutine(DestroyOneByOne());

    protected override void Start()
    {
        foreach (var mold in Prepopulates) MakePooledInstance(mold);
        foreach (var (mold, amount) in MultiPrepopulates)
            for (var i = 0; i < amount; i++) MakePooledInstance(mold);
    }

    private PoolObject? Find(Stagenode instance) => _pool.Find(record => record.Instance == instance);

    private PoolObject MakePooledInstance(Stagemold mold)
    {
        var instance = mold.Instantiate();
        instance.Active = false;
        Node.Add(instance);
        var record = new PoolObject(mold, instance);
        _pool.Add(record);
        return record;
    }

    private void DestroyInTurn(Stagenode instance)
    {
        if (_destructionQueue.Contains(instance)) return;
        Log.Info("Could not find pool object of instance");
        _destructionQueue.Enqueue(instance);
    }

    private IEnumerator ReturnLater(Stagenode instance, int? useCount, float seconds)
    {
        yield return Wait.Seconds(seconds);
        var record = Find(instance);
        // A node that isn't from this pool has no record. Returning it destroys it.
        var isForeign = record == null;
        var isStillInSameUse = record is { Deployed: true } && record.UseCount == useCount;
        if (isForeign || isStillInSameUse) InstanceReturn(instance);
    }

    private IEnumerator DestroyOneByOne()
    {
        while (true)
        {
            yield return Wait.Seconds(SpreadOutInterval);
            if (_destructionQueue.TryDequeue(out var instance)) instance.Destroy();
        }
    }
}
