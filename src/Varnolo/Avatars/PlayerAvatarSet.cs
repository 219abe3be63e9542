using System.Collections;
using Stagix;
using Varnolo.Art.Avatars;
using Varnolo.Config;
using Varnolo.Players.Looks;
using Varnolo.Players.Profiles;

namespace Varnolo.Avatars;

/// <summary>Whose avatars are on the screen.</summary>
internal enum AvatarPhase
{
    /// <summary>Only the player's.</summary>
    Player,

    /// <summary>Only the opponent's.</summary>
    Opponent,

    /// <summary>Only the opponent's, shortly before a match against them.</summary>
    Versus,

    /// <summary>Both, after the player has won.</summary>
    PlayerVictory,

    /// <summary>Both, after the opponent has won.</summary>
    OpponentVictory,
}

/// <summary>The avatars of the player and the opponent, each in a slot, and the backdrop behind them. Shows the slots that fit the phase of the match.</summary>
public sealed partial class PlayerAvatarSet : Stagelet
{
    private Stageroutine? _versusRoutine, _expectationRoutine;

    public PlayerAvatarSet()
    {
        PlayerAvatar = new(this);
        OpponentAvatar = new(this);
        PlayerHolder = new(this);
    }

    public PlayerAvatar PlayerAvatar { get; }
    public PlayerAvatar OpponentAvatar { get; }

    /// <summary>Keeps the player's avatar while someone else is in their slot. This slot is never shown.</summary>
    public PlayerAvatar PlayerHolder { get; }

    internal AvatarPhase Phase { get; private set; } = AvatarPhase.Player;

    /// <summary>Used to look up other characters' avatars.</summary>
    public AssetRepository? Assets { get; set; }

    internal AvatarBackdrop Backdrop { get; } = new();

    /// <summary>The picture of the backdrop.</summary>
    public SceneChange Scene => Backdrop.Scene;

    /// <summary>How long a change of the backdrop takes, in seconds.</summary>
    public float TransitionTime { get; init; } = 2.5f;

    /// <summary>The delay before an expected opponent's avatar is built, in seconds. By then, the new screen should have finished its transition.</summary>
    public float TimeToExpect { get; init; } = .5f;

    public Stagenode Build()
    {
        var node = new Stagenode("Avatars")
        {
            this,
            new Stagenode("Player") { PlayerAvatar },
            new Stagenode("Opponent") { OpponentAvatar },
            new Stagenode("Holder") { PlayerHolder },
            Backdrop.Build(),
        };
        if (Animator != null) node.Add(Animator);
        return node;
    }

    public void Init(Stagemold defaultAvatar, Backdrop defaultBackdrop)
    {
        PlayerAvatar.Init(defaultAvatar);
        OpponentAvatar.Init(defaultAvatar);
        Backdrop.Current ??= defaultBackdrop;
    }

    /// <summary>
    /// Builds an opponent's avatar ahead of time. Building takes a third of a frame, and the frame in which the avatar appears already has enough to do.
    /// </summary>
    public void ExpectOpponent(Profile profile)
    {
        _expectationRoutine?.Stop();
        _expectationRoutine = StartRoutine(BuildAvatar());

        IEnumerator BuildAvatar()
        {
            yield return Wait.Seconds(TimeToExpect);
            OpponentAvatar.SetAvatar(profile);
        }
    }

    public void TransitionToPlayer()
    {
        CancelTriggers(PlayerAvatarTrigger, OpponentAvatarTrigger);
        Show(AvatarPhase.Player);
    }

    public void TransitionToOpponent()
    {
        CancelTriggers(PlayerAvatarTrigger, OpponentAvatarTrigger);
        Show(AvatarPhase.Opponent);
    }

    public void TransitionToOpponent(Profile profile)
    {
        _expectationRoutine?.Stop();
        if (IsAlone(profile)) return;
        OpponentAvatar.SetAvatar(profile);
        TransitionToOpponent();
    }

    /// <summary>Shows the opponent before a match. Does nothing if they are already alone on the screen.</summary>
    /// <param name="seconds">The time until both avatars look at each other.</param>
    public void TransitionToOpponentVersus(Profile profile, float seconds)
    {
        _expectationRoutine?.Stop();
        CancelTriggers(PlayerAvatarTrigger);
        if (IsAlone(profile)) return;
        MovePreviousOpponentAside(profile);
        TransitionToVersus(profile, seconds);
    }

    /// <summary>Shows the opponent before a match, even if they are already on the screen.</summary>
    /// <param name="seconds">The time until both avatars look at each other.</param>
    public void TransitionToVersus(Profile profile, float seconds)
    {
        OpponentAvatar.SetAvatar(profile);
        Show(AvatarPhase.Versus);
        _versusRoutine?.Stop();
        _versusRoutine = StartRoutine(WaitAndPlayVersusExpressions(seconds));
    }

    public void TransitionToPlayerVictor()
    {
        Show(AvatarPhase.PlayerVictory);
        PlayerAvatar.Play(Expressions.Cheer);
        OpponentAvatar.Play(Expressions.Sad);
    }

    public void TransitionToOpponentVictor()
    {
        Show(AvatarPhase.OpponentVictory);
        OpponentAvatar.Play(Expressions.Cheer);
        PlayerAvatar.Play(Expressions.Sad);
    }

    public void SwitchAvatars(PlayerAvatar a, PlayerAvatar b)
    {
        a.SwitchAvatarViewWith(b);
        Animator?.SetTrigger(SwitchTrigger);
    }

    /// <summary>Changes the backdrop. Requests during a change wait until it's complete, and only the most recent one is kept.</summary>
    public void TransitionToBackdrop(Backdrop backdrop) => Backdrop.ChangeTo(backdrop, TransitionTime);

    /// <summary>Whether this opponent's avatar is the only visible one.</summary>
    private bool IsAlone(Profile opponent) => Phase is AvatarPhase.Opponent or AvatarPhase.Versus && OpponentAvatar.HasAvatar(opponent);

    /// <summary>Moves the previous opponent's avatar to the player's slot, unless the player is in it.</summary>
    private void MovePreviousOpponentAside(Profile nextOpponent)
    {
        var isOpponentInFront = Phase is AvatarPhase.Opponent or AvatarPhase.Versus or AvatarPhase.OpponentVictory;
        var hasPreviousOpponent = OpponentAvatar.HasAvatar() && !OpponentAvatar.HasAvatar(nextOpponent);
        var isPlayerInOwnSlot = PlayerAvatar.CurrentProfile is { IsLocalPlayer: true };
        if (isOpponentInFront && hasPreviousOpponent && !isPlayerInOwnSlot) SwitchAvatars(OpponentAvatar, PlayerAvatar);
    }

    private void Show(AvatarPhase phase)
    {
        Phase = phase;
        Animator?.SetTrigger(GetTrigger(phase));
    }

    private IEnumerator WaitAndPlayVersusExpressions(float seconds)
    {
        for (var secondsLeft = seconds; secondsLeft > 0; secondsLeft -= Stage.Clock.Delta) yield return null;
        PlayerAvatar.Play(Expressions.VersusPlayer);
        OpponentAvatar.Play(Expressions.VersusOpponent);
    }
}
