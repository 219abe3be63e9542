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

        /// <summary>Does nothing. The avatar is updated in every frame anyway, so a changed clip shows by itself.</summary>
        public void UpdateStepAnimation() { }
    }
}
