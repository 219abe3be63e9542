/*
 * Lets a tester request a different Windows timer resolution through ntdll and withdraw the
 * request again. Enabling the screen polls the timer and starts the desired value at the current
 * one; the slider then changes only that value until Apply sends it. Disabling the screen
 * withdraws a request that is still set.
 */
using System.Runtime.InteropServices;
using ImGuiNET;
using Varnolo.Debug.Overlay;

namespace Varnolo.Debug.Tools;

/// <summary>Shows and changes the resolution of the Windows system timer. Closing the screen undoes the changes.</summary>
internal sealed class DebugScreenSystemTimer : DebugScreen
{
    /// <summary>
    /// 10,000 units of 100 ns make a millisecond, so 156,250 is shown as 15.625ms.
    /// </summary>
    private const float PerMillisecond = 10_000;

    // In units of 100 nanoseconds.
    private uint _coarsest, _finest, _current, _desired;
    /// <summary>
    /// True from Apply until removal, so that removing without a request does nothing.
    /// </summary>
    private bool _isSet;

    public override string GetName() => "Tool/System Timer";

    public override void DrawGUI(int width, int height)
    {
        if (!OperatingSystem.IsWindows())
        {
            Gui.Label("The system timer can only be changed on Windows.");
            return;
        }
        if (Gui.Button("Update")) Poll();
        Gui.Label($"Resolution: {_finest / PerMillisecond:F3}ms - {_coarsest / PerMillisecond:F3}\n   Current: {_current / PerMillisecond:F3}ms");
        var desired = (int)_desired;
        Gui.Label($"Set   : {_desired / PerMillisecond:F2}ms");
        Gui.Beside();
        // A coarser resolution than the current one would have no effect, because Windows uses the finest that any program has requested.
        if (ImGui.SliderInt("##desired", ref desired, (int)_finest, (int)_current, "")) _desired = (uint)desired;
        if (Gui.Button("Apply"))
        {
            RemoveTimerSettings();
            NtSetTimerResolution(_desired, set: true, out _current);
            _isSet = true;
            // Reads back what Windows now reports, which also moves the slider's upper limit.
            Poll();
        }
        Gui.Beside();
        if (Gui.Button("Remove", isEnabled: _isSet)) RemoveTimerSettings();
    }

    public void Poll() => NtQueryTimerResolution(out _coarsest, out _finest, out _current);

    public void RemoveTimerSettings()
    {
        if (!_isSet) return;
        NtSetTimerResolution(_desired, set: false, out _current);
        _isSet = false;
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        // ntdll exists only on Windows, so polling elsewhere would throw.
        if (!OperatingSystem.IsWindows()) return;
        Poll();
        _desired = _current;
    }

    protected override void OnDisable() => RemoveTimerSettings();

    [DllImport("ntdll.dll")]
    private static extern int NtQueryTimerResolution(out uint coarsest, out uint finest, out uint current);

    /// <summary>
    /// The native flag is one byte, whereas a bool is marshalled as four by default.
    /// </summary>
    [DllImport("ntdll.dll")]
    private static extern int NtSetTimerResolution(uint desired, [MarshalAs(UnmanagedType.U1)] bool set, out uint current);
}
