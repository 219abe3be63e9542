using Varnolo.Online.Cloud;

namespace Varnolo.Save.Data;

/// <summary>The live events that the player has seen, as stored in the cloud.</summary>
public sealed class FirestoreLiveEventData
{
    /// <summary>One entry for each variant of a live event that the player has seen.</summary>
    public List<FirestoreFirstDisplayTracking>? FirstDisplayTracking { get; set; }
}

/// <summary>When a variant of a live event was first shown, as stored in the cloud.</summary>
public sealed class FirestoreFirstDisplayTracking
{
    public string? LiveEventType { get; set; }
    public string? VariantID { get; set; }
    public Timestamp FirstDisplayTime { get; set; }

    /// <summary>The end time of the event.</summary>
    public Timestamp EndDateTime { get; set; }
}
