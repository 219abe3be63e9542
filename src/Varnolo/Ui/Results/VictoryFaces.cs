using Varnolo.Avatars;
using Varnolo.Players.Profiles;

namespace Varnolo.Ui.Results;

/// <summary>The players' faces on the screen after a won level. They appear wherever the stars and the meter leave room for them.</summary>
internal sealed class VictoryFaces
{
    /// <summary>The faces that are visible when the screen appears.</summary>
    private ResultAvatars _initial;

    public VictoryFaces() => _initial = AtTop;

    /// <summary>The faces on the panel's upper edge, where the stars are otherwise.</summary>
    public ResultAvatars AtTop { get; } = new();

    /// <summary>The faces in the full score. They are hidden along with it.</summary>
    public ResultAvatars InScore { get; } = new();

    /// <summary>The faces in the short score, which is shown above the meter. They are hidden along with it.</summary>
    public ResultAvatars InShortScore { get; } = new();

    public bool AreAtTop => _initial == AtTop;

    public void Show(Profile? opponent, IAvatarService? avatars, bool hasStars, bool hasMeter)
    {
        _initial = Choose(hasStars, hasMeter);
        _initial.Show(isVictory: true, opponent, avatars);
        if (!AreAtTop) AtTop.IsShown = false;
        // After the meter has paid the gems, the full score replaces the short one.
        if (hasMeter) InScore.Show(isVictory: true, opponent, avatars);
    }

    /// <summary>Plays the players' reactions.</summary>
    public void React() => _initial.React();

    private ResultAvatars Choose(bool hasStars, bool hasMeter)
    {
        if (hasMeter) return InShortScore;
        return hasStars ? InScore : AtTop;
    }
}
