using Stagix;
using static Varnolo.Sound.Instruments;
using static Varnolo.Sound.Notes;

namespace Varnolo.Sound;

/// <summary>Buttons, windows, rewards.</summary>
internal static class UiSounds
{
    private const float Near = .35f;

    public static readonly AudioClip Press = new("Press", new(.25f, time => .26f * Wood(time, 659), Near));

    public static readonly AudioClip PopupOpen = new("PopupOpen", new(.9f, time => .1f * Wave.Glide(time, 294, 587, .14f) * Wave.Swell(time, .2f) + .12f * Marimba(time - .06f, G4), Near));

    public static readonly AudioClip PopupClose = new("PopupClose", new(.35f, time => .12f * Wave.Glide(time, 587, 294, .14f) * Wave.Swell(time, .2f), Near));

    public static readonly AudioClip Coin = new("Coin", new(.7f, time => .26f * Play(time, Glass, .05f, E6, A5 * 2), Near));

    public static readonly AudioClip Chest = new("Chest", new(2.3f, time =>
        .48f * Wood(time, 262) + .16f * Air(time, .4f, 2400) + .26f * Play(time - .22f, Bell, .09f, C5, E5, G5, C6, E6), Near));

    public static readonly AudioClip[] All = [Press, PopupOpen, PopupClose, Coin, Chest];
}
