using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// Holds the poses that an avatar editor has recorded, and how large a change of them must be to count. The editors themselves aren't part of this repository.
/// </summary>
internal sealed class BlendEndRecorder : Stageasset
{
    /// <summary>The smallest distance that counts as a change.</summary>
    public float LocationError { get; set; } = .001f;

    /// <summary>The smallest rotation that counts as a change, in degrees.</summary>
    public float RotationError { get; set; } = .01f;

    /// <summary>The smallest scaling that counts as a change.</summary>
    public float ScaleError { get; set; } = .00001f;

    public Dictionary<Stagenode, BlendEnd> RecordedStagenodes { get; } = [];

    /// <summary>Implemented by components that move their node themselves, so that its pose must not be recorded.</summary>
    public interface AntiRecorder
    {
        bool DoNotRecord();
    }
}
