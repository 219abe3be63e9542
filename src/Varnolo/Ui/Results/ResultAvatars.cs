using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results;

/// <summary>Shows both players after a match. The winner leaps out of the frame, and the loser hangs their head.</summary>
sealed class ResultAvatars
{
    private readonly AvatarFrame _player = new(Palette.Player) { IsTicklish = true }, _opponent = new(Palette.Opponent) { IsTicklish = true };
    private IAvatarService? _avatars;
    private Profile? _opponentProfile;
    private bool _isVictory;

    public ResultAvatars()
    {
        _player.Scene = () => AvatarSet?.Scene;
        _opponent.Scene = () => AvatarSet?.Scene;
    }

    public bool IsShown
    {
        set
        {
            _player.Node.Active = value;
            _opponent.Node.Active = value && _opponentProfile != null;
        }
    }

    /// <summary>Returns both players' frames at the given positions.</summary>
    public Stagenode[] In(Rect player, Rect opponent) => [_player.In(player), _opponent.In(opponent)];

    /// <summary>Returns both players' frames: the winner's, large on the panel's upper edge, and the loser's beside it.</summary>
    public Stagenode[] OnEdge(float top, bool isVictory)
    {
        var winner = Rect.Around(0, top + 46, 256, 256);
        var loser = Rect.Around(isVictory ? 214 : -214, top, 156, 156);
        return isVictory ? In(winner, loser) : In(loser, winner);
    }

    /// <param name="opponent">The opponent, or null if they are unknown.</param>
    public void Show(bool isVictory, Profile? opponent, IAvatarService? avatars)
    {
        _isVictory = isVictory;
        _opponentProfile = opponent;
        _avatars = avatars;
        IsShown = true;
        _player.Show(Faces.OutfitOf(Cast.You.Id), () => PlayerAvatar);
        if (opponent != null) _opponent.Show(opponent.Outfit, () => OpponentAvatar);
    }

    /// <summary>Plays the players' reactions. If an avatar isn't in the scene, the picture in its frame reacts instead.</summary>
    public void React()
    {
        if (AvatarSet != null)
        {
            if (_isVictory) _avatars!.TransitionToPlayerVictor();
            else _avatars!.TransitionToOpponentVictor();
        }
        if (PlayerAvatar == null) _player.Play(_isVictory ? Expressions.Cheer : Expressions.Sad);
        if (OpponentAvatar == null) _opponent.Play(_isVictory ? Expressions.Sad : Expressions.Cheer);
    }

    private PlayerAvatarSet? AvatarSet => _avatars?.PlayerAvatarSet;

    private AvatarControl? PlayerAvatar => AvatarSet?.PlayerAvatar.AvatarControl;

    private AvatarControl? OpponentAvatar =>
        _opponentProfile != null && AvatarSet?.OpponentAvatar is { } slot && slot.HasAvatar(_opponentProfile) ? slot.AvatarControl : null;
}
