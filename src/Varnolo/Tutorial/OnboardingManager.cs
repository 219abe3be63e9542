using Stagix;
using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Toolkit;

namespace Varnolo.Tutorial;

/// <summary>Lets one introduction run at a time, remembers which are over, and has somebody point at what they mean.</summary>
public sealed partial class OnboardingManager : Manager<OnboardingManager>
{
    /// <summary>Points at things on the screen.</summary>
    public interface HighlightListener
    {
        /// <param name="highlighter">What to play there; null leaves it to the listener.</param>
        void OnHighlight(Stagenode target, Animatable? highlighter);
        void OnUnHighlight(Stagenode target);
    }

    /// <summary>How often a step is pointed at, in all visits together.</summary>
    private const int MostHints = 2;

    private readonly List<HighlightListener> _highlightListeners = [];

    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial InventoryManager InventoryManager { get; }
    [Injected] private partial ISaveGame SaveGame { get; }

    /// <summary>The root of the buttons that an introduction may lock.</summary>
    public Stagenode? GameUI { get; init; }

    public Onboard? ShowingOnboard { get => field.Live(); private set; }

    public bool IsShowingOnboard => ShowingOnboard != null;

    private PlayerProfile Player => CharacterManager.Player;

    public bool IsAlreadyOnboarded(Onboard onboard) => onboard.Registers.All(register => register.IsRegistered(Player.OnboardRegisters));

    public void CompleteOnboarding(Onboard onboard)
    {
        foreach (var register in onboard.Registers) register.SetRegistered(Player.OnboardRegisters);
        Remember();
    }

    /// <summary>By the older count, in which each introduction has a number.</summary>
    public bool IsAlreadyOnboarded(int onboardId) => Player.CompletedOnboards >= onboardId;

    /// <inheritdoc cref="IsAlreadyOnboarded(int)"/>
    public void CompleteOnboarding(int onboardId)
    {
        Player.CompletedOnboards = onboardId;
        Remember();
    }

    public void SetShowingOnboard(Onboard onboard) => ShowingOnboard = onboard;

    public void ClearShowingOnboard() => ShowingOnboard = null;

    public void AddHighlightListener(HighlightListener listener)
    {
        if (!_highlightListeners.Contains(listener)) _highlightListeners.Add(listener);
    }

    public void RemoveHighlightListener(HighlightListener listener) => _highlightListeners.Remove(listener);

    public void TriggerHighlightListeners(Stagenode target, Animatable? highlighter)
    {
        foreach (var listener in _highlightListeners.ToArray()) listener.OnHighlight(target, highlighter);
    }

    public void TriggerUnHighlightListeners(Stagenode target)
    {
        foreach (var listener in _highlightListeners.ToArray()) listener.OnUnHighlight(target);
    }

    /// <summary>Counts one more hint at the step that is shown. After the last one the introduction is over.</summary>
    /// <returns>False when there has been enough of it.</returns>
    public bool TryHint()
    {
        if (ShowingOnboard is not { } onboard) return false;
        var group = $"{onboard.Id} hint {onboard.StepIndex}";
        var hints = Player.OnboardRegisters.Find(mark => mark.Group == group)?.Id ?? 0;
        if (hints >= MostHints)
        {
            onboard.Dismiss();
            return false;
        }
        new OnboardRegister(group, hints + 1).SetRegistered(Player.OnboardRegisters);
        SaveGame.ScheduleSave();
        return true;
    }

    private void Remember()
    {
        InventoryManager.ReportTutorial();
        SaveGame.ScheduleSave();
    }
}
