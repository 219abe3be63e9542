namespace Stagix;

/// <summary>
/// Hides its node until everything that the node could show has been painted on other threads, so that its first frame isn't slower than the following ones.
/// Until then, taps are caught and ignored. Start the node's entry animation when the curtain is <see cref="Raised"/>. To paint something long before it is
/// needed, build it behind a curtain and destroy it when the curtain is raised.
/// </summary>
public sealed class Curtain : Stagelet
{
    /// <summary>Whether the node's layout has run since the curtain was lowered.</summary>
    private bool _isLaidOut;

    /// <summary>True while the node is hidden.</summary>
    public bool IsDown { get; private set; } = true;

    /// <summary>Called each time the curtain is raised, before the node is first drawn.</summary>
    public Action? Raised { get; set; }

    /// <summary>Returns a node that paints art in advance and then destroys itself.</summary>
    public static Stagenode PaintAhead(params IEnumerable<Stagenode> art)
    {
        var ahead = new Stagenode("Ahead") { new Group { CatchesInput = false }, art };
        ahead.Add(new Curtain { Raised = ahead.Destroy });
        return ahead;
    }

    /// <summary>Hides the node again, to prepare new content.</summary>
    public void Lower()
    {
        IsDown = true;
        _isLaidOut = false;
    }

    /// <summary>Hides the node again if some of its images have been evicted from the cache and must be repainted.</summary>
    protected override void OnEnable()
    {
        if (!IsDown && Stage.PaintsAhead) IsDown = !LookAhead.Prepare(Node, Stage);
    }

    protected override void LateUpdate()
    {
        if (!IsDown) return;

        // Wait for the first layout, because it determines the sizes of the images.
        if (!_isLaidOut)
        {
            _isLaidOut = true;
            return;
        }
        if (Stage.PaintsAhead && !LookAhead.Prepare(Node, Stage)) return;
        IsDown = false;
        Raised?.Invoke();
    }
}
