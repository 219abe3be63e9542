/*
 * Forwards calls on avatars, pieces, components, attaches, submissions, holders and blenders to
 * the members that do the work, so most entries hold no logic and keep no state. The blender part
 * does more: it fixes the order of a pose update, which is to copy the ratio, drop blends of
 * deleted nodes, then pose. Blenders of one set share its MovedNodes, the record of nodes already
 * moved. C# prefers a type's own member to an extension, so a matching member added to one of
 * these types silently replaces the entry here.
 */
using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Former names of the rig's members, so that older code, such as that of avatar editors, still works. New code should use the new names.</summary>
public static class FormerNames
{
    extension(AvatarControl avatar)
    {
        public IReadOnlyList<AvatarComponent> AvatarComponentStagemolds => avatar.Templates;
        public void RemoveComponentStagemold(AvatarComponent template) => avatar.RemoveComponent(template);
        public bool HasDependencyProtection(AvatarComponent component) => avatar.IsRequired(component);
    }

    extension(AvatarPiece piece)
    {
        public AvatarPiece? Stagemold => piece.Template;
        public void InitializeComponent() => piece.AttachTargets();
    }

    extension(AvatarComponent component)
    {
        public void UpdatePropagationBlenders() => component.UpdateBlenderSources();
        // A component whose node has no AvatarComponentDependencies is left as it is, without an
        // error.
        public void PackDependencies() => component.Node.Get<AvatarComponentDependencies>()?.PackDependencies();
        public void UnpackDependencies() => component.Node.Get<AvatarComponentDependencies>()?.UnpackDependencies();
    }

    extension(AvatarComponentDependencies dependencies)
    {
        internal void SetAsDependency(AvatarComponent dependency) => dependencies.List(dependency);
        internal void SetAsStagemoldDependency(AvatarComponent dependency) => dependencies.ListTemplateOf(dependency);
        // Works from a template and creates the dependency, while UnpackDependency moves a node
        // that already exists. The packing methods differ in the same way: this one's counterpart
        // destroys the node, the other keeps it.
        internal void UnpackStagemoldDependency(AvatarComponent template) => dependencies.Create(template);
        internal void PackStagemoldDependency(AvatarComponent dependency) => dependency.Node.DestroyNow();
        // Makes the dependency a sibling of the node that holds the list. PackDependency moves it
        // back under DependencyParent.
        internal void UnpackDependency(AvatarComponent dependency) => dependency.Node.SetParent(dependencies.Node.Parent);
        internal void PackDependency(AvatarComponent dependency) => dependency.Node.SetParent(dependencies.DependencyParent);
    }

    extension(Attach attach)
    {
        /// <summary>Returns this attach and then its other influencers: those that must move last come first.</summary>
        public List<Attach> GetInfluencingAttaches() => [.. attach.FindInfluencers(path: []).AsEnumerable().Reverse()];
        public Stagenode? Attachable => attach.AttachPoint;
        // Without a target address, this and TargetAvatarComponent return an empty string, never
        // null.
        public string Target => attach.TargetAddress?.Name ?? "";
        public string TargetAvatarComponent => attach.TargetAddress?.Space ?? "";
        public void CheckAttachmentValidity() => attach.ThrowIfCircular();
    }

    extension(Submission submission)
    {
        /// <summary>Whether this submission, or this copy, is in a holder at the moment.</summary>
        public bool IsSubmitted() => submission.Node.Parent?.Get<Holder>() != null;
        // Searches the submission's own list of addresses. IsSubmission on a holder searches the
        // holder's list instead, so for the same pair one can be true and the other false.
        public bool IsHolder(Holder holder) => submission.Addresses.Contains(holder.OwnAddress);
        public void GetHolderPath() => submission.RememberHolder();
        public static void Kill(Stagenode node) => node.DestroyNow();
    }

    extension(Holder holder)
    {
        public bool IsSubmission(Submission submission) => holder.Addresses.Contains(submission.OwnAddress);
    }

    extension(Holder.SubmissionAddress address)
    {
        public bool IsSubmission(Submission submission) => address == submission.OwnAddress;
    }

    extension(Blend blend)
    {
        /// <summary>Moves the node from its pose at rest.</summary>
        public void DisplayBlend(float ratio) => blend.GetBlended(blend.Origin, ratio).Apply(blend.Affected);

        /// <summary>Moves the node from its current pose.</summary>
        public void DisplayBlendAdditive(float ratio) => blend.GetBlended(new(blend.Affected), ratio).Apply(blend.Affected);

        public void DisplayOrigin() => blend.Origin.Apply(blend.Affected);
    }

    extension(Blender blender)
    {
        public void UpdateBlender()
        {
            // A paused blender stops here, so it doesn't copy its source's ratio either.
            if (!blender.DisplayBlended) return;
            blender.PropagateBlendValue();
            blender.DisplayBlendTransforms();
        }
        // Doesn't check DisplayBlended, so it poses paused blenders too. It doesn't clear
        // MovedNodes; UpdateBlenderSetWithDisplay does that once, before it calls this for each
        // blender.
        public void DisplayBlendTransforms()
        {
            blender.CheckAndDestroyNullAffectBlends();
            // The set supplies the record of moved nodes, so a blender without a set isn't posed.
            if (blender.Set is { } set) blender.Pose(set.MovedNodes);
        }
        // Poses a single blend and, unlike DisplayBlendTransforms, doesn't first remove blends
        // whose node has been deleted.
        public void DisplayBlendTransform(Blend blend)
        {
            if (blender.Set is { } set) blender.Pose(blend, set.MovedNodes);
        }
        public void DisplayDefaultTransforms() => blender.PoseAtRest();
        public Blender? Propagator => blender.Source;
        public bool ActivePropagator
        {
            get => blender.SetsSource;
            set => blender.SetsSource = value;
        }
        public bool IsPropagated() => blender.CopiesOther;
        // Null is never a propagator, and RefersTo isn't asked about it.
        public bool IsPropagator(Blender? other) => other != null && blender.RefersTo(other);
        public Blender? GetPropagationBlender() => blender.FindSource();
        public void UpdatePropagationBlender() => blender.UpdateSource();
        public void CheckIsPropagator() => blender.ApplyNewName();
        public void PropagateBlendValue()
        {
            blender.ApplyNewName();
            blender.CopyRatio();
        }

        /// <summary>Removes blends whose node has been deleted. That only happens in avatar editors, so optimised blends skip this search.</summary>
        public void CheckAndDestroyNullAffectBlends()
        {
            if (!OvrinaU.DictumFB.Optimize) blender.Blends.RemoveAll(static blend => blend.Affected.IsDestroyed);
        }
        public Stagenode? GetBlendControl() => blender.FindAvatarNode();
    }

    extension(BlenderSet set)
    {
        public void UpdateBlenderSet()
        {
            // Cleans every blender before the set poses any of them, so that no blend of a deleted
            // node is left when posing starts, unless Optimize is on.
            foreach (var blender in set.Blenders) blender.CheckAndDestroyNullAffectBlends();
            set.Pose();
        }

        // A property, not a method: reading it updates nothing, and setting it to false disables
        // the set.
        public bool Update
        {
            get => set.Enabled;
            set => set.Enabled = value;
        }
        public void UpdateBlenders() => set.FindBlenders();
        public void UpdatePropagationBlenders() => set.UpdateSources();
        // Goes by node, not by blend. If two blenders each have a blend for the same node,
        // Override with the first blend makes this true for the second as well.
        public bool IsOverriden(Blend blend) => set.MovedNodes.Contains(blend.Affected);
        public void Override(Blend blend) => set.MovedNodes.Add(blend.Affected);
    }

    extension(BlendEnd)
    {
        public static BlendEnd Get(Stagenode node) => new(node);
    }
}
