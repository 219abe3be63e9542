using Stagix;
using static Varnolo.Sound.Instruments;
using static Varnolo.Sound.Notes;

namespace Varnolo.Sound;

/// <summary>Buttons, windows, rewards.</summary>
internal static class UiSounds
{
    public static readonly AudioClip Press = new("Press", new(.12f, time => .26f * Wood(time, 520)));

    public static readonly AudioClip PopupOpen = new("PopupOpen", new(.3f, time => .16f * Wave.Glide(time, 300, 560, .14f) * Wave.Swell(time, .2f) + .14f * Marimba(time - .06f, G4)));

    public static readonly AudioClip PopupClose = new("PopupClose", new(.25f, time => .15f * Wave.Glide(time, 520, 280, .14f) * Wave.Swell(time, .2f)));

    public static readonly AudioClip Coin = new("Coin", new(.5f, time => .24f * Play(time, Glass, .045f, A5 * 2, E6 * 1.5f)));

    public static readonly AudioClip Chest = new("Chest", new(1.6f, time => .3f * Wood(time, 150) + .2f * Air(time, .4f, 1800) + .26f * Play(time - .22f, Bell, .09f, C5, E5, G5, C6, E6)));

    public static readonly AudioClip[] All = [Press, PopupOpen, PopupClose, Coin, Chest];
}
