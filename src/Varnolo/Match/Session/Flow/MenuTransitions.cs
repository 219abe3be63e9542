using Varnolo.Core.Services;
using Varnolo.Match.Session.Games;
using Varnolo.Ui.Navigation;

namespace Varnolo.Match.Session.Flow;

/// <summary>Decides which menus may open, behind which background, and from which side they slide in.</summary>
internal sealed partial class MenuTransitions() : BaseService(autoInitialize: false)
{
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial GameModeManager GameModeManager { get; }

    protected override Task OnInitialize()
    {
        UIService.RegisterMenuTransitionMutator(ApplyMenuTransitionRules);
        UIService.OnMenuChanged += menu => UIService.SetAccessPoints(menu == GameMenu.Saga ? AccessPointViewState.Show : AccessPointViewState.None);
        return Task.CompletedTask;
    }

    /// <summary>Called before a menu opens. Replaces the requested background and transition, whatever they were.</summary>
    /// <returns>Whether the menu may open.</returns>
    private bool ApplyMenuTransitionRules(GameMenu menu, ref MenuBackground background, ref ViewTransition transition, GameMenu currentMenu)
    {
        background = ChooseBackground(menu);
        transition = ChooseTransition(from: currentMenu, to: menu);
        return !GameModeManager.IsInGame || IsPartOfMatch(menu);
    }

    /// <summary>Whether the menu belongs to a match. During one, the player can't open any other, because none of them leads back to the board.</summary>
    private static bool IsPartOfMatch(GameMenu menu) => menu is GameMenu.Board or GameMenu.GameOver;

    /// <summary>The map fills the whole window, and the board is drawn below the menus, where a background would hide it.</summary>
    private static MenuBackground ChooseBackground(GameMenu menu) => menu is GameMenu.Saga or GameMenu.Board ? MenuBackground.None : MenuBackground.Wood;

    /// <summary>
    /// Returns <see cref="ViewTransition.SlideRight"/> for changes that always slide to the right. For all others, returns
    /// <see cref="ViewTransition.SlideLeft"/>, and the menu controller chooses the direction by the order in the navigation bar.
    /// </summary>
    private static ViewTransition ChooseTransition(GameMenu from, GameMenu to) => (from, to) switch
    {
        (GameMenu.Store, _) => ViewTransition.SlideRight,
        (GameMenu.Pvp, GameMenu.Saga) => ViewTransition.SlideRight,
        (_, GameMenu.PwFHome or GameMenu.Board or GameMenu.Customization) => ViewTransition.SlideRight,
        _ => ViewTransition.SlideLeft,
    };
}
