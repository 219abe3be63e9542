namespace Stagix;

/// <summary>
/// Positions or resizes nodes after all updates of a frame, but only if something that it depends on has changed.
/// <see cref="Rebuild"/> does it immediately.
/// </summary>
public abstract class Layout : Stagelet
{
    private int? _lastHash;

    /// <summary>Runs the layout now, together with all others that have changed by now. A hidden layout runs when it appears.</summary>
    public void Rebuild()
    {
        _lastHash = null;
        if (IsRunning) Stage.Layouts.Settle();
    }

    /// <summary>Adds everything that the arrangement depends on to the hash.</summary>
    protected abstract void AddToHash(ref HashCode hash);

    protected abstract void Arrange();

    protected override void OnEnable()
    {
        _lastHash = null;
        Stage.Layouts.Add(this);
    }

    protected override void OnDisable() => Stage.Layouts.Remove(this);

    /// <summary>Arranges the nodes if necessary, and returns whether it was.</summary>
    internal bool Settle()
    {
        var hash = new HashCode();
        AddToHash(ref hash);
        var hashValue = hash.ToHashCode();
        if (hashValue == _lastHash) return false;
        _lastHash = hashValue;
        Arrange();
        return true;
    }
}

/// <summary>The layout step of a frame.</summary>
internal sealed class Layouts
{
    private const int MaxRounds = 8;

    private readonly List<Layout> _all = [];

    public void Add(Layout layout) => _all.Add(layout);

    public void Remove(Layout layout) => _all.Remove(layout);

    /// <summary>Runs the layouts in turn until nothing changes, because one may depend on what another arranges.</summary>
    public void Settle()
    {
        for (var round = 0; round < MaxRounds && SettleOnce(); round++) { }
    }

    private bool SettleOnce()
    {
        var hasMoved = false;
        for (var i = 0; i < _all.Count; i++)
        {
            try
            {
                hasMoved |= _all[i].Settle();
            }
            catch (Exception exception)
            {
                Log.Exception(exception, "[Layout] Layout failed");
            }
        }
        return hasMoved;
    }
}
