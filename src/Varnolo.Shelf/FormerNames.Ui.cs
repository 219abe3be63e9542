using System.Numerics;
using Stagix;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Map.Challengers;
using Varnolo.Ui.Match;
using Varnolo.Ui.Menus.Collection;
using Varnolo.Ui.Menus.Inventories;
using Varnolo.Ui.Popups;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Buttons;
using Varnolo.Ui.Toolkit.Displays;
using Varnolo.Ui.Toolkit.Effects;
using Varnolo.Ui.Toolkit.Lists;
using Varnolo.Ui.Toolkit.Motion;
using Varnolo.Ui.Toolkit.Pages;
using Varnolo.Ui.Toolkit.Utilities;
using Colors = Varnolo.Ui.Toolkit.Effects.ColorProfile.Colors;

namespace Varnolo;

/// <summary>Former names of members, so that older code still works. New code uses the members that these call.</summary>
internal static partial class FormerNames
{
    extension(Pause pause)
    {
        public void TogglePause() => pause.ToggleDropDownMenu();
        public void PauseGame() => pause.ShowDropDownMenu();
        public void ResumeGame() => pause.CloseDropDownMenu();
        public void OnEventTapQuitGame() => pause.GiveUp();
    }

    extension(StonesLockerDisplay) { public static bool ShardsUnlocked(PlayerProfile player) => StonesLockerDisplay.TryUnlockWithShard(player); }
    extension(AvatarSetupOnboardManager popup) { public void OnGenderSelected() => popup.OnFaceSelected(); }

    extension(Animatable animatable)
    {
        public void Clear() => animatable.SetFirstFrame();
        public void Clear(Clip? clip) => animatable.SetFirstFrame(clip);
        public void Stop() => animatable.SetFirstFrame();
    }

    extension(ColorProfileAssign assign) { public Colors Color { get => assign.Entry; set => assign.Entry = value; } }
    extension(Effect effect) { public bool Inherit { get => effect.IsShownWithComposite; set => effect.IsShownWithComposite = value; } }

    extension(Mover mover)
    {
        public void SetMovement(Movement movement) => mover.Movement = movement;
        public Callback MoveToLocal(Vector2 position, TransformStateAffect affect) => mover.MoveToLocal(position);
    }

    extension(TimeControl control) { public void AppendTimeControlSubjects(Stagenode node) => control.ApplyScaleTo(node); }

    extension(Book book)
    {
        public void SetPage(Page page) => book.SwitchOnOnly(page);
        public void SetCurrentPage(Page page) => book.CurrentPage = page;
        public IReadOnlyList<Page> FindPages() => book.GetPages();
        public List<Book> GetBooks(bool relevant) => book.GetScreenBooks();
    }

    extension(Page page)
    {
        public void Deactivate() => page.Node.Active = false;
        public void PageShown() => page.OnPageShown.Raise(nameof(Page));
        public void TriggerPageBeginStartListeners() => page.ReportOpening();
        public void TriggerPageBeginFinishListeners() => page.ReportOpened();
        public void TriggerPageEndStartListeners() => page.ReportLeaving();
        public void TriggerPageEndFinishListeners() => page.ReportLeft();
    }

    extension(Transition transition)
    {
        public Page? CurrentPage => transition.OpenedPage;
        public Page? TargetPage => transition.LeftPage;
        public void SetReverse(bool reverse) => transition.IsReversed = reverse;
    }

    extension(TransitionStagemold template)
    {
        public Stagenode CurrentPanelHost => template.StartHost;
        public Stagenode TargetPanelHost => template.EndHost;
    }

    extension(PopupDisplay popup) { public void OnQuitGame() => popup.Close(); }

    extension(ToggleButtonAnimatable tab)
    {
        public bool IsUnlocked { get => tab.AnimatesUnlockedLook; set => tab.AnimatesUnlockedLook = value; }
        public Action? OnTransitionComplete { get => tab.OnSelect; set => tab.OnSelect = value; }
    }

    extension(SpriteSheet sheet) { public float Speed { get => sheet.ImageTime; set => sheet.ImageTime = value; } }
    extension(PageDirective directive) { public string Key => directive.Direction; }
    extension(Ui.Toolkit.Utilities.Path path) { public float GetLength() => path.CalculateLength(); }
    extension<T>(CustomScrollable.Interpolator<T> values) { public float GetAlpha(float progress) => values.GetFraction(progress); }

    extension(ICosmeticOption option)
    {
        public void UpdateLockedState(bool value) => option.ShowUnlocked(value);
        public void UpdateEquippedState(bool value) => option.ShowEquipped(value);
        public void OnVisible() => option.MarkAsNew();
        public void OnViewed() => option.MarkAsSeen();
    }

    extension(PlaceRecycler recycler)
    {
        public bool RecycleWithDefaultAdapter { get => recycler.FillsAllPlaces; set => recycler.FillsAllPlaces = value; }
        public PlaceRecyclerElementHolder? GetHolder(PlaceRecycler.Element element) => recycler.FindPlace(element);
    }

    extension(PlaceRecycler.Element element) { public bool IsValidAdapterFor(Stagemold mold) => element.CanUse(mold); }

    extension(ChallengerSetDisplay challengers)
    {
        public Material? OverrideMaterial { get => challengers.Blending; set => challengers.Blending = value; }
        public TextStyle? FontMaterial { get => challengers.TextStyle; set => challengers.TextStyle = value; }
    }

    extension(ColorProfileAssign assign) { public void AssignFontMaterial(TextStyle material) => assign.AssignTextStyle(material); }

    extension(Intercept)
    {
        public static Intercept Method(Delegate method) => new(method);
        public static Intercept ReplaceMethod(Delegate methodToIntercept, Delegate interceptingMethod) =>
            new(methodToIntercept) { Replacement = interceptingMethod };
    }

    extension(Intercept? intercept) { public bool IsIntercepted(params object?[] arguments) => intercept?.TryToIntercept(arguments) == true; }
}
