using Stagix;
using static Varnolo.Sound.Instruments;
using static Varnolo.Sound.Notes;

namespace Varnolo.Sound;

/// <summary>The sounds of buttons, popups and rewards.</summary>
internal static class UiSounds
{
    private const float Reverb = .35f;

    public static readonly AudioClip Press = new("Press", new(seconds: .25f, time => .26f * Wood(time, 659), Reverb));

    public static readonly AudioClip PopupOpen = new(
        "PopupOpen", new(seconds: .9f, time => .1f * Wave.Glide(time, 294, 587, .14f) * Wave.Swell(time, .2f) + .12f * Marimba(time - .06f, G4), Reverb));

    public static readonly AudioClip PopupClose = new("PopupClose", new(seconds: .35f, time =>
        .12f * Wave.Glide(time, 587, 294, .14f) * Wave.Swell(time, .2f), Reverb));

    public static readonly AudioClip Coin = new("Coin", new(seconds: .7f, time => .26f * Play(time, Glass, .05f, E6, A5 * 2), Reverb));

    /// <summary>Something isn't possible at the moment, or the player can't afford it.</summary>
    public static readonly AudioClip Refuse = new("Refuse", new(seconds: .4f, time => .3f * Play(time, Wood, .09f, D4, A3), Reverb)) { IsRefusal = true };

    public static readonly AudioClip SwitchOn = new("SwitchOn", new(seconds: .5f, time => .2f * Wood(time, 523) + .1f * Glass(time - .05f, E6), Reverb));

    public static readonly AudioClip SwitchOff = new("SwitchOff", new(seconds: .3f, time => .2f * Wood(time, 523) + .16f * Wood(time - .05f, 392), Reverb));

    public static readonly AudioClip Tab = new("Tab", new(seconds: .3f, time => .18f * Wood(time, 440) + .05f * Air(time, .16f, 3600), Reverb));

    /// <summary>Clothes are put on or taken off.</summary>
    public static readonly AudioClip Cloth = new("Cloth", new(seconds: .4f, time =>
        .16f * Air(time, .14f, 1800) + .12f * Air(time - .09f, .18f, 2600), Reverb));

    /// <summary>Glasses or jewellery are put on or taken off.</summary>
    public static readonly AudioClip Glasses = new("Glasses", new(seconds: .5f, time => .16f * Glass(time, E6) + .1f * Glass(time - .05f, A5 * 2), Reverb));

    /// <summary>One step of a number that is counting up. Played many times in a row.</summary>
    public static readonly AudioClip Count = new("Count", new(seconds: .2f, time => .1f * Glass(time, C6)));

    /// <summary>Repeated while the game searches for an opponent.</summary>
    public static readonly AudioClip Search = new("Search", new(seconds: .5f, time => .16f * Wood(time, C5) + .06f * Marimba(time, C5), Reverb));

    /// <summary>A reward appears. If there are several, the pitch rises with each one.</summary>
    public static readonly AudioClip Reward = new("Reward", new(seconds: .8f, time => .16f * Marimba(time, C5) + .2f * Glass(time - .02f, C6), Reverb));

    /// <summary>A bar is full, or a wait is over.</summary>
    public static readonly AudioClip Reached = new(
        "Reached", new(seconds: 1.2f, time => .18f * Play(time, Marimba, .09f, C5, E5) + .08f * Bell(time - .09f, E6), Reverb));

    public static readonly AudioClip Notice = new("Notice", new(seconds: 1, time => .14f * Marimba(time, A4) + .06f * Air(time, .2f, 3000), Reverb));

    public static readonly AudioClip[] All =
    [
        Press, PopupOpen, PopupClose, Coin, Refuse, Cloth, Glasses, SwitchOn, SwitchOff, Tab, Count, Search, Reward, Reached, Notice,
    ];
}
