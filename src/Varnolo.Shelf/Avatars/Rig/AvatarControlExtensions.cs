namespace Varnolo.Avatars.Rig;

/// <summary>Members of <see cref="AvatarControl"/> that the game doesn't use.</summary>
internal static class AvatarControlExtensions
{
    extension(AvatarControl control)
    {
        /// <summary>Disconnects all pieces from each other.</summary>
        public void SeparateAll()
        {
            foreach (var component in control.GetAvatarComponents()) component.Separate();
        }

        /// <summary>Does nothing. Avatar editors call it after changing a clip, but the avatar moves by itself in every frame.</summary>
        public void UpdateStepAnimation() { }
    }
}
