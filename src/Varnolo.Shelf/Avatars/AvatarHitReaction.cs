using Varnolo.Core.Services;

namespace Varnolo.Avatars;

/// <summary>Plays a reaction when the player pokes the avatar. Only works while a single avatar is shown.</summary>
internal sealed partial class AvatarHitReaction(string interactionType) : StageletServiceReceiver
{
    [Injected] private partial IAvatarService AvatarService { get; }

    public void HitFace() => AvatarService.PlayerAvatarSet?.ShowingOnePlayerAvatar?.Play(interactionType, overrideAnimation: true);
}
