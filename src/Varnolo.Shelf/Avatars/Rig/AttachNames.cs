using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// Second names for members of <see cref="Attach"/>. They call its chain "influencers", because the attaches in the chain determine the node's position.
/// </summary>
public static class AttachNames
{
    extension(Attach attach)
    {
        public IReadOnlyList<Attach> Influencers => attach.Chain;
        public List<Attach> GetInfluencingAttaches() => attach.FindChainUpwards();
        public void UpdateInfluencerList() => attach.UpdateChain();
        public void TriggerInfluencerChangeListeners() => attach.NotifyListeners();
        public void CheckAttachmentValidity() => attach.ThrowIfCircular();

        /// <summary>The child of the followed node that marks the place for this one.</summary>
        public Stagenode? Attachable => attach.Marker;
    }
}
