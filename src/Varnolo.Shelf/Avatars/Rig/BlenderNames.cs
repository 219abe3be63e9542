using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Second names for members of blenders. They call the blender whose ratio another one copies its "propagator".</summary>
public static class BlenderNames
{
    extension(Blender blender)
    {
        public Blender? Propagator => blender.Source;

        /// <summary>Whether this blender sets the ratio of its propagator instead of copying it.</summary>
        public bool ActivePropagator
        {
            get => blender.SetsSource;
            set => blender.SetsSource = value;
        }

        public void PropagateBlendValue() => blender.ShareRatio();

        /// <summary>Whether this blender copies another one.</summary>
        public bool IsPropagated() => blender.CopiesOther;

        /// <summary>Whether the other blender is the one that this one copies.</summary>
        public bool IsPropagator(Blender? other) => blender.RefersTo(other);

        public Blender? GetPropagationBlender() => blender.FindSource();
        public void UpdatePropagationBlender() => blender.UpdateSource();

        /// <summary>Finds the propagator again if the blender has been renamed, because its name says which one it copies.</summary>
        public void CheckIsPropagator() => blender.ApplyNewName();

        public void CheckAndDestroyNullAffectBlends() => blender.RemoveBlendsWithoutNode();
        public Stagenode? GetBlendControl() => blender.FindAvatarNode();
    }

    extension(BlenderSet set)
    {
        /// <summary>Whether another blend has already moved the node in this frame. This one then adds to the pose instead of replacing it.</summary>
        public bool IsOverriden(Blend blend) => set.MovedNodes.Contains(blend.Affected);

        /// <summary>Remembers that the blend has moved its node.</summary>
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
