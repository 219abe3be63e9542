using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>The names by which avatar editors call members of blenders. A "propagator" is the blender whose ratio another one copies.</summary>
public static class BlenderNames
{
    extension(Blender blender)
    {
        public Blender? Propagator => blender.Source;

        public bool ActivePropagator
        {
            get => blender.SetsSource;
            set => blender.SetsSource = value;
        }

        public void PropagateBlendValue() => blender.CopyRatio();
        public bool IsPropagated() => blender.CopiesOther;
        public bool IsPropagator(Blender? other) => blender.RefersTo(other);
        public Blender? GetPropagationBlender() => blender.FindSource();
        public void UpdatePropagationBlender() => blender.UpdateSource();
        public void CheckIsPropagator() => blender.ApplyNewName();
        public void CheckAndDestroyNullAffectBlends() => blender.RemoveBlendsWithoutNode();
        public Stagenode? GetBlendControl() => blender.FindAvatarNode();
    }

    extension(BlenderSet set)
    {
        /// <summary>Whether a blend has already moved this one's node in the current pass. The next one adds to its pose instead of overriding it.</summary>
        public bool IsOverriden(Blend blend) => set.MovedNodes.Contains(blend.Affected);

        public void Override(Blend blend) => set.MovedNodes.Add(blend.Affected);
        public void UpdatePropagationBlenders() => set.UpdateSources();
    }

    extension(BlendManager manager)
    {
        public void UpdateBlenders() => manager.ConnectBlenders();

        /// <summary>Whether there are blenders that don't copy the ratio of another one.</summary>
        public bool HasBlenders() => manager.BlendSet?.GetBlenders().Any(static blender => !blender.CopiesOther) == true;
    }

    extension(AvatarComponent component)
    {
        public void UpdatePropagationBlenders() => component.UpdateBlenderSources();
    }
}
