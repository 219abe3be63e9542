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
        public void PackDependencies() => component.Node.Get<AvatarComponentDependencies>()?.PackDependencies();
        public void UnpackDependencies() => component.Node.Get<AvatarComponentDependencies>()?.UnpackDependencies();
    }

    extension(AvatarComponentDependencies dependencies)
    {
        internal void SetAsDependency(AvatarComponent dependency) => dependencies.List(dependency);
        internal void SetAsStagemoldDependency(AvatarComponent dependency) => dependencies.ListTemplateOf(dependency);
        internal void UnpackStagemoldDependency(AvatarComponent template) => dependencies.Create(template);
        internal void PackStagemoldDependency(AvatarComponent dependency) => dependency.Node.DestroyNow();
        internal void UnpackDependency(AvatarComponent dependency) => dependency.Node.SetParent(dependencies.Node.Parent);
        internal void PackDependency(AvatarComponent dependency) => dependency.Node.SetParent(dependencies.DependencyParent);
    }

    extension(Attach attach)
    {
        public Stagenode? Attachable => attach.AttachPoint;
        public string Target => attach.TargetAddress?.Name ?? "";
        public string TargetAvatarComponent => attach.TargetAddress?.Space ?? "";
        public void CheckAttachmentValidity() => attach.ThrowIfCircular();
    }

    extension(Submission submission)
    {
        public bool IsHolder(Holder holder) => submission.Addresses.Contains(holder.Address);
        public void GetHolderPath() => submission.RememberHolder();
        public static void Kill(Stagenode node) => node.DestroyNow();
    }

    extension(Holder holder)
    {
        public bool IsSubmission(Submission submission) => holder.Addresses.Contains(submission.Address);
    }

    extension(Holder.SubmissionAddress address)
    {
        public bool IsSubmission(Submission submission) => address == submission.Address;
    }

    extension(Blender blender)
    {
        public Blender? Propagator => blender.Source;
        public bool ActivePropagator
        {
            get => blender.SetsSource;
            set => blender.SetsSource = value;
        }
        public bool IsPropagated() => blender.CopiesOther;
        public bool IsPropagator(Blender? other) => other != null && blender.RefersTo(other);
        public Blender? GetPropagationBlender() => blender.FindSource();
        public void UpdatePropagationBlender() => blender.UpdateSource();
        public void CheckIsPropagator() => blender.ApplyNewName();
        public void PropagateBlendValue()
        {
            blender.ApplyNewName();
            blender.CopyRatio();
        }
        public void CheckAndDestroyNullAffectBlends() => blender.RemoveBlendsWithoutNode();
        public Stagenode? GetBlendControl() => blender.FindAvatarNode();
    }

    extension(BlenderSet set)
    {
        public bool Update
        {
            get => set.Enabled;
            set => set.Enabled = value;
        }
        public void UpdateBlenders() => set.FindBlenders();
        public void UpdatePropagationBlenders() => set.UpdateSources();
        public bool IsOverriden(Blend blend) => set.MovedNodes.Contains(blend.Affected);
        public void Override(Blend blend) => set.MovedNodes.Add(blend.Affected);
    }

    extension(BlendEnd)
    {
        public static BlendEnd Get(Stagenode node) => new(node);
    }
}
