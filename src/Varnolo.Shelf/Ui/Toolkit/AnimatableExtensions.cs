using Stagix;

namespace Varnolo.Ui.Toolkit;

/// <summary>Further ways to control an animation. Callers that wait for a clip are always notified at the usual time.</summary>
internal static class AnimatableExtensions
{
    extension(Animatable animatable)
    {
        /// <summary>The speed at which clips play. Setting it only changes <see cref="Animatable.OverrideSpeed"/>, one of its two factors.</summary>
        public float Speed
        {
            get => animatable.OwnSpeed * animatable.OverrideSpeed;
            set => animatable.OverrideSpeed = value;
        }

        public void SetFrame(bool first) => animatable.PrepareFor(animatable.AnimationClip, reverse: !first);

        /// <summary>Stays at the current frame.</summary>
        public void Pause() => animatable.Player.Stop();

        public void Preview() => animatable.Preview(animatable.AnimationClip);

        /// <summary>Applies the clip's current frame again, or its first frame if another clip has been shown since.</summary>
        public void Preview(Clip? clip)
        {
            if (clip == animatable.ShownClip) animatable.Refresh();
            else animatable.SetFirstFrame(clip);
        }

        public bool IsAtFirstFrame() => animatable.ShownClip != null && animatable.Player.NormalizedTime == 0;

        public bool IsAtLastFrame() => animatable.ShownClip != null && animatable.Player.NormalizedTime == 1;
    }
}
