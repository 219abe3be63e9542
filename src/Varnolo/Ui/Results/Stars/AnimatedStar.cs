using System.Collections;
using Stagix;
using Varnolo.Core.Utilities;
using Varnolo.Players.Profiles;
using Varnolo.Sound;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Effects;

namespace Varnolo.Ui.Results.Stars;

/// <summary>A star that lands with a flash and a chime. Each star in a row sounds higher than the one before.</summary>
internal sealed class AnimatedStar : Star
{
    /// <summary>How long a star takes to fly to the special one, in seconds.</summary>
    public const float UpgradeSeconds = .22f;

    private const float UpgradeTurn = 120;

    public interface AnimatedShowListener
    {
        void OnAnimatedShow(AnimatedStar star);
    }

    private readonly List<AnimatedShowListener> _animatedShowListeners = [];
    private bool _wasEarnedBefore;

    public Effect? ShowEffect { get; init; }

    /// <summary>Shown for a star that the player didn't have before.</summary>
    public Effect? NewShowEffect { get; init; }

    /// <summary>The effect that turns this star into light and sends it to the special star. Its node needs a <see cref="TrailTarget"/>.</summary>
    public Effect? UpgradeEffect { get; init; }

    public Noise? ShowSound { get; init; }

    /// <summary>Marks a star that the player had before.</summary>
    public Stagenode? PastStar { get; init; }

    public void AddAnimatedShowListener(AnimatedShowListener listener) => _animatedShowListeners.AddUnique(listener);

    public void RemoveAnimatedShowListener(AnimatedShowListener listener) => _animatedShowListeners.Remove(listener);

    public void TriggerAnimatedShowListeners()
    {
        foreach (var listener in _animatedShowListeners.ToArray()) listener.OnAnimatedShow(this);
    }

    /// <summary>Shows the star after a delay. The returned callback is called when its light has faded, or immediately if the star isn't visible.</summary>
    public Callback ShowStarAfter(float seconds)
    {
        if (!Node.IsSwitchedOn()) return Callback.Instant;
        var shown = new Callback();
        StartRoutine(Show());
        return shown;

        IEnumerator Show()
        {
            if (seconds > 0) yield return Wait.Seconds(seconds);
            if (ShowStar() is { } light) light.Then(shown.Call);
            else shown.Call();
        }
    }

    /// <summary>Sends this star to the special one that replaces it, with a trail of light in the colours of the special one.</summary>
    public Callback Upgrade(Star special)
    {
        if (UpgradeEffect is not { } effect) return Callback.Instant;
        if (effect.Node.Get<TrailTarget>() is { } trail)
        {
            trail.SetTarget(special.Node);
            var colors = special.EnergyTransform;
            if (colors.Count > 0 && trail.ParticleSystems is [var light, ..]) light.Style = light.Style with { Colors = colors };
        }
        StartRoutine(FlyToSpecial());
        return effect.Show();

        IEnumerator FlyToSpecial()
        {
            PastStar?.Active = false;
            Empty?.Active = false;
            var offset = Node.ToLocal(special.Node.WorldPosition);
            for (var time = 0f; time < UpgradeSeconds; time += Stage.Clock.Delta)
            {
                var progress = time / UpgradeSeconds;
                Filled.AnchoredPosition = offset * progress * progress;
                Filled.Rotation = UpgradeTurn * progress;
                yield return null;
            }
            Filled.Active = false;
        }
    }

    /// <summary>Marks the star if the player has already earned it.</summary>
    /// <param name="rank">The level's rank before this match.</param>
    public void DisplayOldRank(Rank rank)
    {
        _wasEarnedBefore = rank >= Rank;
        PastStar?.Active = _wasEarnedBefore;
    }

    public override void ResetStar()
    {
        base.ResetStar();
        Filled.AnchoredPosition = default;
        Filled.Rotation = 0;
        _wasEarnedBefore = false;
    }

    private Callback? ShowStar()
    {
        Filled.AnchoredPosition = default;
        Filled.Rotation = 0;
        Filled.Active = true;
        if (!IsSpecial) ShowSound?.Pitch = .7f + Math.Clamp((int)Rank / 3f, 0, 1) * .8f;
        ShowSound?.Play();
        TriggerAnimatedShowListeners();
        return Effect.PlaySet(new[] { ShowEffect, _wasEarnedBefore ? null : NewShowEffect }.OfType<Effect>());
    }
}
