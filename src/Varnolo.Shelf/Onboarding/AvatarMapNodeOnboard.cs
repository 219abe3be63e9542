using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Tutorial;
using Varnolo.Ui.Popups;

namespace Varnolo.Onboarding;

/// <summary>A <see cref="MapNodeOnboard"/> for the level that lets the player start dressing their avatar.</summary>
internal sealed partial class AvatarMapNodeOnboard : MapNodeOnboard
{
    [Injected] private partial IAvatarConfigProvider Avatars { get; }

    public override int Level => Avatars.IsValid ? Avatars.TutorialUnlockLevel : base.Level;

    protected override void OnInitializeOnboard()
    {
        OnboardingManager.GameUI?.GetBelow<AvatarSetupOnboardManager>()?.Onboard = this;
        base.OnInitializeOnboard();
    }
}
