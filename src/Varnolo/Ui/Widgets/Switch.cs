/*
 * Keeps the state in IsOn and draws it in Show, which Build and the setters of IsOn and
 * IsInteractable call. A click goes through Toggle, which sets IsOn, plays a sound and invokes
 * Changed; setting IsOn from code does neither of the last two. Before Build, Show returns early,
 * so values set until then appear when Build ends with its own call.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets;

/// <summary>An on/off switch. When on, it is green and the knob is on the right, or on the left in right-to-left languages.</summary>
public sealed class Switch(bool isOn = false, Action<bool>? changed = null) : Widget
{
    private readonly Noise _onSound = new(UiSounds.SwitchOn), _offSound = new(UiSounds.SwitchOff);
    private readonly SlideAnimation _slideAnimation = new();
    private readonly Stagenode _greenFill = new("On");
    private readonly Picture _knob = new();
    private readonly Button _button = new();

    /// <summary>Called when the player toggles the switch.</summary>
    public Action<bool>? Changed { get; set; } = changed;

    public bool IsOn
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Show(atOnce: false);
        }
    } = isOn;

    public bool IsInteractable
    {
        get => _button.IsInteractable;
        set
        {
            _button.IsInteractable = value;
            // Also cuts short a slide that is still under way, since the knob jumps to its goal.
            Show(atOnce: true);
        }
    }

    public override Vector2 PreferredSize => new(176, 88);

    protected override void Build()
    {
        var knobSize = Node.Size.Y - 20;
        _button.Clicked = Toggle;
        Node.Add(new Picture(SlabArt.Groove));
        Node.Add(_button);
        Node.Add(new HasOwnSound());
        Node.Add(_greenFill.Fill(6));
        Node.Add(new Stagenode("Knob", Rect.Around(0, 2, knobSize, knobSize)) { _knob, _slideAnimation });
        Node.Add(new RtlLayout());
        Show(atOnce: true);
    }

    private void Toggle()
    {
        IsOn = !IsOn;
        (IsOn ? _onSound : _offSound).Play();
        Changed?.Invoke(IsOn);
    }

    private void Show(bool atOnce)
    {
        if (!_slideAnimation.IsOnNode) return;
        // Show runs repeatedly, but the fill must get its picture only once.
        if (_greenFill.Stagelets.Count == 0) _greenFill.Add(new Picture(SlabArt.Slab(ColorScheme.Go, SlabArt.Pill, depth: 0)));
        // The knob's centre moves between the centres of the two round ends: at 176 by 88, that is
        // 88 - 44 = 44 to either side.
        var distance = Node.Size.X / 2 - Node.Size.Y / 2;
        _greenFill.Active = IsOn && IsInteractable;
        var activeScheme = IsOn ? ColorScheme.Cream : ColorScheme.Lilac;
        _knob.Sprite = SlabArt.Slab(IsInteractable ? activeScheme : ColorScheme.Off, SlabArt.Pill, depth: 6);
        _slideAnimation.To(IsOn ? distance : -distance, atOnce);
    }
}
