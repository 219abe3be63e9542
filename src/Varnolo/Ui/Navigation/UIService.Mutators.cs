namespace Varnolo.Ui.Navigation;

/// <summary>Called before the menu changes. It can modify the change, and returns whether to allow it.</summary>
public delegate bool MenuTransitionMutator(GameMenu menu, ref MenuBackground background, ref ViewTransition transition, GameMenu currentMenu);

/// <summary>Called when the menu has changed.</summary>
public delegate void MenuChangedMutator(GameMenu menu);

/// <summary>Adds the popups to show when the player enters a menu, and returns whether any may be shown.</summary>
public delegate bool PopupQueueMutator(GameMenu menu, List<PopupMenu> popups);

/// <summary>Mutators are functions of other modules that take part in changes of the menu. If one refuses a change, the others are still called.</summary>
public sealed partial class UIService
{
    private readonly List<MenuTransitionMutator> _menuTransitionMutators = [];
    private readonly List<MenuChangedMutator> _menuChangedMutators = [];
    private readonly List<PopupQueueMutator> _popupQueueMutators = [];

    public void RegisterMenuTransitionMutator(MenuTransitionMutator mutator) => AddOnce(_menuTransitionMutators, mutator);
    public void UnregisterMenuTransitionMutator(MenuTransitionMutator mutator) => _menuTransitionMutators.Remove(mutator);
    public void RegisterMenuChangedMutator(MenuChangedMutator mutator) => AddOnce(_menuChangedMutators, mutator);
    public void UnregisterMenuChangedMutator(MenuChangedMutator mutator) => _menuChangedMutators.Remove(mutator);
    public void RegisterPopupQueueMutator(PopupQueueMutator mutator) => AddOnce(_popupQueueMutators, mutator);
    public void UnregisterPopupQueueMutator(PopupQueueMutator mutator) => _popupQueueMutators.Remove(mutator);

    private static void AddOnce<T>(List<T> mutators, T mutator)
    {
        if (!mutators.Contains(mutator)) mutators.Add(mutator);
    }

    /// <summary>Returns the request with the background and transition that the mutators have chosen, or null if any of them refuses it.</summary>
    private MenuTarget? Mutate(MenuTarget request)
    {
        var background = request.Background;
        var transition = request.Transition;
        var isAllowed = true;
        foreach (var mutator in _menuTransitionMutators.ToArray())
            isAllowed &= mutator(request.Menu, ref background, ref transition, CurrentMenu);
        return isAllowed ? request with { Background = background, Transition = transition } : null;
    }

    /// <summary>Returns the popups that are due when the player enters a menu. Returns none if any mutator refuses them.</summary>
    private List<PopupMenu> FindPopupsFor(GameMenu menu)
    {
        var popups = new List<PopupMenu>();
        var isAllowed = true;
        foreach (var mutator in _popupQueueMutators.ToArray()) isAllowed &= mutator(menu, popups);
        return isAllowed ? popups : [];
    }
}
