using Varnolo.Core.Services;

namespace Varnolo.Avatars;

/// <summary>Lets the one avatar that is shown answer when it is poked.</summary>
internal sealed partial class AvatarHitReaction(string interactionType) : StageletServiceReceiver
{
    [Injected] private partial IAvatarService AvatarService { get; }

    public void HitFace() => AvatarService.PlayerAvatarSet?.ShowingOnePlayerAvatar?.Play(interactionType, overrideAnimation: true);
}
