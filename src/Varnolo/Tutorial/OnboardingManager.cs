using Stagix;
using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Toolkit;

namespace Varnolo.Tutorial;

/// <summary>Runs one introduction at a time, remembers which ones are complete, and notifies listeners of the node to point at.</summary>
public sealed partial class OnboardingManager : Manager<OnboardingManager>
{
    /// <summary>Notified of the node that the current introduction step points at.</summary>
    public interface HighlightListener
    {
        /// <param name="highlighter">The animation to play at the target, or null for the listener's default.</param>
        void OnHighlight(Stagenode target, Animatable? highlighter);
        void OnUnHighlight(Stagenode target);
    }

    /// <summary>The maximum number of hints for a step, across all sessions.</summary>
    private const int MaxHints = 2;

    private readonly List<HighlightListener> _highlightListeners = [];

    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial InventoryManager InventoryManager { get; }
    [Injected] private partial ISaveGame SaveGame { get; }

    /// <summary>The root of the buttons that introductions may disable.</summary>
    public Stagenode? GameUI { get; init; }

    public Onboard? ShowingOnboard { get => field.IfAlive(); private set; }

    public bool IsShowingOnboard => ShowingOnboard != null;

    private PlayerProfile Player => CharacterManager.Player;

    /// <summary>Whether the player's profile contains all marks ("registers") of an introduction.</summary>
    public bool IsAlreadyOnboarded(Onboard onboard) => onboard.Registers.All(register => register.IsRegistered(Player.OnboardRegisters));

    /// <summary>Saves all marks of an introduction in the player's profile, so that it isn't shown again.</summary>
    public void CompleteOnboarding(Onboard onboard)
    {
        foreach (var register in onboard.Registers) register.SetRegistered(Player.OnboardRegisters);
        SaveCompletion();
    }

    /// <summary>Whether an introduction is complete, in the older format that numbers introductions. The game's own introductions use marks instead.</summary>
    public bool IsAlreadyOnboarded(int onboardId) => Player.CompletedOnboards >= onboardId;

    /// <summary>Marks an introduction as complete, in the older format that numbers introductions.</summary>
    public void CompleteOnboarding(int onboardId)
    {
        Player.CompletedOnboards = onboardId;
        SaveCompletion();
    }

    public void SetShowingOnboard(Onboard onboard) => ShowingOnboard = onboard;

    public void ClearShowingOnboard() => ShowingOnboard = null;

    public void AddHighlightListener(HighlightListener listener)
    {
        if (!_highlightListeners.Contains(listener)) _highlightListeners.Add(listener);
    }

    public void RemoveHighlightListener(HighlightListener listener) => _highlightListeners.Remove(listener);

    /// <summary>Called by the current step when it begins to point at this node.</summary>
    public void TriggerHighlightListeners(Stagenode target, Animatable? highlighter)
    {
        foreach (var listener in _highlightListeners.ToArray()) listener.OnHighlight(target, highlighter);
    }

    /// <summary>Called by the current step when it no longer points at this node.</summary>
    public void TriggerUnHighlightListeners(Stagenode target)
    {
        foreach (var listener in _highlightListeners.ToArray()) listener.OnUnHighlight(target);
    }

    /// <summary>Counts another hint for the current step. Ends the introduction if the step has used up its hints.</summary>
    /// <returns>False if no more hints may be shown.</returns>
    public bool TryHint()
    {
        if (ShowingOnboard is not { } onboard) return false;
        var step = $"{onboard.Id} hint {onboard.StepIndex}";
        var hintCount = GetHintCount(step);
        if (hintCount >= MaxHints)
        {
            onboard.Dismiss();
            return false;
        }
        SaveHintCount(step, hintCount + 1);
        return true;
    }

    // The save has no counters. Each step's hints are counted in a mark, like those of completed introductions: its group is the step, and its ID the count.
    private int GetHintCount(string step) => Player.OnboardRegisters.Find(mark => mark.Group == step)?.Id ?? 0;

    private void SaveHintCount(string step, int count)
    {
        var mark = new OnboardRegister(Group: step, Id: count);
        mark.SetRegistered(Player.OnboardRegisters);
        SaveGame.ScheduleSave();
    }

    private void SaveCompletion()
    {
        InventoryManager.ReportTutorial();
        SaveGame.ScheduleSave();
    }
}
