using Stagix;

namespace Varnolo.Avatars;

// A scene can have an animation for the slots. The game's own scene has none.
public sealed partial class PlayerAvatarSet
{
    public const string PlayerAvatarTrigger = "Player Avatar",
        OpponentAvatarTrigger = "Opponent Avatar",
        PlayerVictorTrigger = "Player Victor",
        OpponentVictorTrigger = "Opponent Victor",
        VersusViewTrigger = "Versus View",
        SwitchTrigger = "Switch";

    /// <summary>Gets a trigger whenever other slots are shown.</summary>
    public Animator? Animator { get; init; }

    private static string GetTrigger(AvatarPhase phase) => phase switch
    {
        AvatarPhase.Player => PlayerAvatarTrigger,
        AvatarPhase.Opponent => OpponentAvatarTrigger,
        AvatarPhase.Versus => VersusViewTrigger,
        AvatarPhase.PlayerVictory => PlayerVictorTrigger,
        _ => OpponentVictorTrigger,
    };

    /// <summary>Cancels earlier triggers that the animation hasn't handled yet.</summary>
    private void CancelTriggers(params ReadOnlySpan<string> triggers)
    {
        foreach (var trigger in triggers) Animator?.ResetTrigger(trigger);
    }
}
