using Varnolo.Online.Cloud;

namespace Varnolo.Save.Data;

/// <summary>Stored in the cloud: the live events that the player has seen.</summary>
public sealed class FirestoreLiveEventData
{
    /// <summary>One entry for each variant of a live event that the player has seen.</summary>
    public List<FirestoreFirstDisplayTracking>? FirstDisplayTracking { get; set; }
}

/// <summary>Stored in the cloud: when a variant of a live event was first shown.</summary>
public sealed class FirestoreFirstDisplayTracking
{
    public string? LiveEventType { get; set; }
    public string? VariantID { get; set; }
    public Timestamp FirstDisplayTime { get; set; }

    /// <summary>When that run of the event ends.</summary>
    public Timestamp EndDateTime { get; set; }
}
