using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Steps that avatar editors may still call, but that are no longer necessary. They do nothing.</summary>
internal static class SkippedSteps
{
    extension(AvatarControl avatar)
    {
        /// <summary>Avatars show a changed clip in the next frame anyway.</summary>
        public void UpdateStepAnimation() { }
    }

    extension(OvrinaU.DictumFB poses)
    {
        /// <summary>The keys and values are always up to date.</summary>
        public void Update() { }
    }

    extension(BlendManager manager)
    {
        /// <summary>Blenders find their manager, and managers their set, whenever they need them.</summary>
        public void UpdateBlenders() { }
    }
}
