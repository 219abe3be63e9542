namespace Stagix;

/// <summary>
/// Positions or resizes nodes at the end of a frame, if something that the layout depends on has changed. Call <see cref="Rebuild"/> to do it immediately.
/// </summary>
public abstract class Layout : Stagelet
{
    /// <summary>The hash for which the nodes were arranged, or null if they must be arranged in any case.</summary>
    private int? _lastHash;

    /// <summary>Runs this layout immediately, together with all others that are due. A hidden layout runs when it appears.</summary>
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

/// <summary>Runs the layouts of a stage at the end of a frame.</summary>
internal sealed class Layouts
{
    /// <summary>Stops layouts that undo each other's work. They continue in the next frame.</summary>
    private const int MaxRounds = 8;

    private readonly List<Layout> _all = [];

    public void Add(Layout layout) => _all.Add(layout);

    public void Remove(Layout layout) => _all.Remove(layout);

    /// <summary>Runs the layouts in turn until nothing changes, because one may depend on what another arranges.</summary>
    public void Settle()
    {
        for (var round = 0; round < MaxRounds; round++)
            if (!SettleOnce()) return;
    }

    /// <summary>Runs each layout once if necessary, and returns whether any was.</summary>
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
